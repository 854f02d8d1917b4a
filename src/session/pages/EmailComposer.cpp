#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "enums/Strings.h"
#include "session/MailLink.h"

namespace {

/// Makes a mail of a text that the page gives it, for an OpenURL or whoever else opens it.
class EmailComposer : public Component {
 public:
  Strings emailAddress{}, subject{};  // the scene sets them
  Bindable<std::string> EmailURL;

  void SetBodyString(const std::string& body);
};

}  // namespace

MEMBERS(EmailComposer, emailAddress, subject, EmailURL, SetBodyString)

void EmailComposer::SetBodyString(const std::string& body) {
  EmailURL = MailLink(emailAddress, subject, body);
}
