#include "session/pages/EmailComposer.h"

#include "engine/objects/Members.h"
#include "enums/Strings.h"
#include "session/MailLink.h"

MEMBERS(EmailComposer, emailAddress, subject, EmailURL, SetBodyString)

void EmailComposer::SetBodyString(const std::string& body) {
  EmailURL = MailLink(emailAddress, subject, body);
}
