#include "chat/window/ChatInputShare.h"

#include "engine/input/Input.h"
#include "engine/objects/Members.h"
#include "engine/objects/Scenes.h"
#include "engine/widgets/InputField.h"
#include "model/player/PlayerState.h"

MEMBERS(ChatInputShare, onEnter)

Global<std::string> ChatInputShare::SharedText;

namespace {
/// Whoever signs in next on this device does not read it.
Global<std::string> writer;
}  // namespace

InputField& ChatInputShare::Field() const { return *Object().Get<InputField>(); }

void ChatInputShare::OnCreate() {
  Field().onValueChanged += {this, [this](const std::string& text) {
                               if (ActiveAndEnabled()) SharedText = text;
                             }};
  Field().onEndEdit += {this, &ChatInputShare::OnEndEdit};
}

void ChatInputShare::OnEndEdit() {
  const bool isEntered = std::ranges::any_of(Input::Typed(), [](const InputEvent& event) {
    return event.kind == InputEvent::Kind::KeyDown && event.key == Key::Enter;
  });
  if (!isEntered || !ActiveAndEnabled()) return;
  onEnter();
  Field().OnSelect();
}

void ChatInputShare::OnEnable() {
  const std::string player = PlayerState::me ? PlayerState::me->PlayerId : "";
  if (writer != player) SharedText = "";
  writer = player;
  Field().text = SharedText;
}

void ChatInputShare::Return(const std::string& text) {
  bool isShown = false;
  for (const Handle<ChatInputShare>& one :
       Scenes::FindAll<ChatInputShare>(SceneObject::Inactive::Skipped)) {
    isShown = true;
    if (one->Field().text->empty()) one->Field().text = text;
  }
  if (!isShown && SharedText.empty()) SharedText = text;
}
