#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/values/Ref.h"

class InputField;
class Player;

/// Lets the player write about himself, where his own profile is shown.
class EditPlayerBio : public Component {
 public:
  Handle<InputField> inputField;
  Bindable<Ref<::Player>> Player;  ///< whose profile it is
  Bindable<bool> IsEditingBio;

  bool CanEdit() const;
  void StartEditing();
  void CancelEditing();
  void Submit();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Send(const std::string& bio);

  std::string author_;
  std::string unsaved_;  // for when he goes on: a message came between, or the line broke
};
