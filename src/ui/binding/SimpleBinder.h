#pragma once

#include "ui/binding/BinderNode.h"

enum class Strings : std::int32_t;

/// Writes a value into a widget, and again whenever it changes. In a scene, whatever has the values
/// says where they show; "!" turns a yes into a no, and what stands on another object is named in
/// full:
///
///   "BuildingView": { "show": { "title:Text.text": "Labels.Name", "lock:active": "!Flags.Open",
///                               "owner:Text.text": "city:CityView.Owner" } }
class SimpleBinder : public BinderNode {
 public:
  BindReference Source;
  MemberReference Target;
  bool invertIfBool = false;

  void Refresh() override;

 protected:
  void OnCreate() override;
};

/// Writes a text of the game with values in it: {0} is the first of them.
class SimpleStringFormatBinder : public BinderNode {
 public:
  Strings identifier;
  std::vector<BindReference> Arguments;
  MemberReference Target;

  SimpleStringFormatBinder();
  void Refresh() override;
};
