#pragma once

#include "engine/objects/Members.h"

/// TEMPLATE_MEMBERS for a class template whose base is one, too: the members of both are found.
///
///   template <class T>
///   class ManagedItemView : public ItemView<T> {
///     DERIVED_TEMPLATE_MEMBERS(ItemView<T>, ManagedItemView, ManagedItemRefreshed)
#define DERIVED_TEMPLATE_MEMBERS(Base, Class, ...)                            \
 public:                                                                      \
  static void PublishTemplateMembers() {                                      \
    members::NameAfterBases<Base>({});                                        \
    static const ClassInfo info({}, typeid(Class), nullptr,                   \
                                {FOR_EACH(MEMBERS_ONE, Class, __VA_ARGS__)}); \
  }                                                                           \
                                                                              \
 private:
