/*
 * Keeps a text field and the shared ChatState::Draft in step: typing in an active field writes the
 * draft, while enabling the field or a change of the draft writes the text back. The end of an
 * edit raises onEnter only if Enter was pressed.
 */
#include "chat/window/ChatInputShare.h"

#include "engine/input/Input.h"
#include "engine/objects/Members.h"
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
  // An edit can end without Enter; then nothing is sent and the draft stays.
  const bool isEntered = std::ranges::any_of(Input::Typed(), [](const InputEvent& event) {
    return event.kind == InputEvent::Kind::KeyDown && event.key == Key::Enter;
  });
  if (!isEntered || !ActiveAndEnabled()) return;
  onEnter();
  // Comes after onEnter, so that the listeners have dealt with the line before the field is
  // selected again.
  Field().OnSelect();
}

void ChatInputShare::OnEnable() {
  Field().text = ChatState::Draft;
  Listen(ChatState::_onDraftChanged, &ChatInputShare::OnDraftChanged);
}

void ChatInputShare::OnDraftChanged() {
  const std::string draft = ChatState::Draft;
  Field().text = draft;
  if (draft.empty()) Field().EndEditing();  // what he goes on typing was meant for the same room
}
