#include "net/NetworkItem.h"

#include <gtest/gtest.h>

TEST(NetworkItem, TellsOfEveryRequestAndAnswerOnce) {
  NetworkItem item;
  std::string told;
  item.NetworkBusy.Changed += {kNoOwner, [&] { told += *item.NetworkBusy ? "busy " : "idle "; }};
  item.NetworkUpdateReceived();
  item.NetworkUpdateRequested();
  item.NetworkUpdateRequested();
  item.NetworkUpdateReceived();
  EXPECT_EQ(told, "idle busy busy idle ");
}
