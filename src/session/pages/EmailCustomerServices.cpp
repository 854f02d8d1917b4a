/*
 * Builds a mail link whose body lists the player, device, server and build under localised labels,
 * and opens it on a click. GetEmailString is static, so the link can also be had without a button.
 */
#include "session/pages/EmailCustomerServices.h"

#include "diagnostics/ApplicationUtils.h"
#include "diagnostics/native/NativePlugin.h"
#include "diagnostics/native/Plugin.h"
#include "engine/objects/Members.h"
#include "engine/platform/Application.h"
#include "enums/Strings.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "session/AuthenticationManager.h"
#include "session/CustomerServicesDataState.h"
#include "session/MailLink.h"
#include "texts/StringTable.h"

MEMBERS(EmailCustomerServices, SendEmail)

using enum Strings;

namespace {

std::string SegmentCode() {
  const Handle<CustomerServicesDataState> data = CustomerServicesDataState::Instance;
  char code[16];
  // Eight digits, padded with zeros: a segment of 26 gives 0x0000001A, and without the data state
  // it is 0x00000000. Ten characters and the terminator fit into the 16.
  std::snprintf(code, sizeof code, "0x%08X", data ? unsigned(data->Segment) : 0u);
  return code;
}

}  // namespace

std::string EmailCustomerServices::GetEmailString() {
  std::string body = StringTable::GetString(SUPPORT_EMAIL_BODY_PREFIX) + "\n\n";
  // Adds one line to the body: the label, a space, the value.
  auto tell = [&](Strings what, const std::string& value) {
    body += StringTable::GetString(what) + " " + value + "\n";
  };
  // Before a player is loaded the mail can still be written; it then says so and has no line for
  // the account's id. The device identifier below is told in both cases.
  if (const Ref<Player>& me = PlayerState::me) {
    tell(SUPPORT_EMAIL_BODY_DETAIL_PLAYER_ACCOUNT, me->Name());
    tell(SUPPORT_EMAIL_BODY_DETAIL_ACCOUNT_ID, me->PlayerId);
  } else {
    tell(SUPPORT_EMAIL_BODY_DETAIL_PLAYER_ACCOUNT, "No account");
  }
  tell(SUPPORT_EMAIL_BODY_DETAIL_DEVICE_ID, AuthenticationManager::Instance->DeviceIdentifier);
  tell(SUPPORT_EMAIL_BODY_DETAIL_SERVER, *GameServer4X::ServerName);
  tell(SUPPORT_EMAIL_BODY_DETAIL_DEVICE_MODEL, NativePlugin::GetDeviceModel());
  tell(SUPPORT_EMAIL_BODY_DETAIL_BUILD_VERSION, ApplicationUtils::BuildVersionAndCode());
  tell(SUPPORT_EMAIL_BODY_DETAIL_REGION, VNPlugin::Plugin::GetDeviceRegion());
  tell(SUPPORT_EMAIL_BODY_DETAIL_CS_CODE, SegmentCode());
  body += "\n" + StringTable::GetString(SUPPORT_EMAIL_BODY_SUFFIX) + "\n\n";
  return MailLink(SUPPORT_EMAIL_ADDRESS, SUPPORT_EMAIL_SUBJECT, body);
}

void EmailCustomerServices::OnClick() { Application::OpenAddress(GetEmailString()); }
