#pragma once

#include <string>
#include <string_view>

/// How content names a member of a component: "object:Component.member", where the object may be
/// left out, and the component too where the member is an object's own.
struct MemberName {
  explicit MemberName(std::string_view text) {
    if (std::size_t colon = text.find(':'); colon != text.npos) {
      object = text.substr(0, colon);
      text.remove_prefix(colon + 1);
    }
    if (std::size_t dot = text.find('.'); dot != text.npos) {
      component = text.substr(0, dot);
      text.remove_prefix(dot + 1);
    }
    member = text;
  }

  std::string object, component, member;
};
