#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/InputField.h"

namespace {

/// What the player writes into the input field beside it, for binders.
class InputFieldBinder : public Component {
 public:
  Bindable<std::string> Text;
  Bindable<bool> IsEmpty;

  void OnValueChanged(const std::string& text) {
    Text = text;
    IsEmpty = text.empty();
  }

 protected:
  void OnEnable() override {
    const Handle<InputField> field = Object().Get<InputField>();
    Listen(field->onValueChanged, &InputFieldBinder::OnValueChanged);
    OnValueChanged(*field->text);
  }
};
MEMBERS(InputFieldBinder, Text, IsEmpty, OnValueChanged)

}  // namespace
