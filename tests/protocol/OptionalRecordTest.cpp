/*
 * Checks that an optional record behaves like a value: copies are independent at every depth,
 * absence can be tested, and reaching through an absent record throws instead of giving an empty
 * one.
 */
#include "protocol/OptionalRecord.h"

#include <gtest/gtest.h>

#include "protocol/Squads.h"

TEST(OptionalRecord, IsAValueThatMayBeAbsent) {
  Server::SquadMovement movement{.task = Server::Task{.startLocation = Server::FloatCoord{.x = 1}}};
  Server::SquadMovement copy = movement;
  copy.task->startLocation->x = 2;
  EXPECT_EQ(movement.task->startLocation->x, 1);
  EXPECT_NE(copy, movement);

  copy.task.reset();
  EXPECT_FALSE(copy.task);
  EXPECT_THROW(copy.task->startLocation, std::bad_optional_access);
  // endLocation was never set, so nested records start out absent.
  EXPECT_THROW(*movement.task->endLocation, std::bad_optional_access);
  copy = std::move(movement);
  EXPECT_EQ(copy.task->startLocation->x, 1);
}
