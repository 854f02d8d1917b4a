#include "chat/window/ChatInputShare.h"

#include "engine/input/Input.h"
#include "engine/objects/Members.h"
#include "engine/objects/Scenes.h"
#include "engine/widgets/InputField.h"
#include "model/chat/ChatState.h"

MEMBERS(ChatInputShare, onEnter)

InputField& ChatInputShare::Field() const { return *Object().Get<InputField>(); }

void ChatInputShare::OnCreate() {
  Field().onValueChanged += {this, [this](const std::string& text) {
                               if (ActiveAndEnabled()) ChatState::Draft = text;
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
  Field().text = ChatState::Draft;
  Listen(ChatState::_onDraftDiscarded, [this] {
    Field().text = "";
    Field().EndEditing();  // what he goes on typing was meant for the same room
  });
}

void ChatInputShare::Return(const std::string& text) {
  bool isShown = false;
  for (const Handle<ChatInputShare>& one :
       Scenes::FindAll<ChatInputShare>(SceneObject::Inactive::Skipped)) {
    isShown = true;
    if (one->Field().text->empty()) one->Field().text = text;
  }
  if (!isShown && ChatState::Draft.empty()) ChatState::Draft = text;
}
