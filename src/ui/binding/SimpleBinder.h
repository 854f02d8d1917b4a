#pragma once

#include "ui/binding/BinderNode.h"

enum class Strings : std::int32_t;

/// Writes a value into a widget, and again whenever it changes:
///
///   "SimpleBinder": [
///     { "Source": "BuildingView.Labels.Name", "Target": "title:Text.text" },
///     { "Source": "BuildingView.Flags.Locked", "Target": "lock:active", "invertIfBool": true } ]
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
