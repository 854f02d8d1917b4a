/*
 * Turns one game event into up to three reports, with the names taken from a single table. The
 * first attribution service gets its report late if need be: it is held until the local player's
 * id is known. The social network and the second attribution service are told at once or, while
 * the id is unknown, not at all. OnStart sets up the first service and the social network.
 */
#include "diagnostics/native/EventTrackerPlugin.h"

#include "core/CoroutineUtils.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/native/FacebookPlugin.h"
#include "diagnostics/native/InstallAttributionPlugin.h"
#include "engine/objects/Members.h"
#include "engine/platform/Settings.h"

MEMBERS(EventTrackerPlugin)

using VNPlugin::TelemetryParams;

namespace {

/// The first attribution service.
const NativeClass Attribution("com.keldra.ashenreach3.marketing.Attribution");
const NativeClass EventClass("com.keldra.ashenreach3.marketing.Event");

/// What each service calls an event, in the order of EventTrackerPlugin::Event.
struct Names {
  const char *attribution, *facebook, *installAttribution;
};
// Indexed by the number of the Event, so rows and enumerators must keep the same order:
// CastleUpgrade is 2 and finds "af_level_achieved".
constexpr Names kNames[] = {
    {"af_login", "fb_mobile_activate_app", "tj_login"},
    {"af_complete_registration", "fb_mobile_complete_registration", "tj_complete_registration"},
    {"af_level_achieved", "fb_mobile_level_achieved", "tj_level_achieved"},
    {"af_achievement_unlocked", "fb_mobile_achievement_unlocked", "tj_achievement_unlocked"},
    {"af_tutorial_completion", "fb_mobile_tutorial_completion", "tj_tutorial_completion"},
    {"af_purchase", "fb_mobile_purchase", "tj_purchase"},
};
const Names& NamesOf(EventTrackerPlugin::Event event) { return kNames[int(event)]; }

bool PlayerIsKnown() { return GameFacts::LocalPlayerId().has_value(); }

/// Waits until it can name the player; the other two services miss what happens before.
void TellAttribution(EventTrackerPlugin::Event event, TelemetryParams values) {
  // Holds copies, since it may run long after the caller has returned. The id is read when it
  // runs, not here, where it may still be missing; mutable lets it add the id to its own values.
  auto tell = [name = NamesOf(event).attribution, values]() mutable {
    values.Add("af_customer_user_id", GameFacts::LocalPlayerId());
    NativeObject native = EventClass.New(name);
    values.AddTo(native);
    Attribution.Call("trackEvent", native);
  };
  CoroutineUtils::OnPredicateActive({kNoOwner, tell}, &PlayerIsKnown);
}

Task NamePlayer() {
  // The dereference below needs an id to be there, which is what this wait is for.
  co_await Until(&PlayerIsKnown);
  Attribution.Call("setCustomerUserId", *GameFacts::LocalPlayerId());
}

}  // namespace

void EventTrackerPlugin::OnStart() {
  Attribution.Call("initialise", Settings::Text("attribution_DevKey"));
  Attribution.Call("setAppId", "com.keldra.AshenreachIII");
  StartTask(NamePlayer());
  FacebookPlugin::Init();
}

void EventTrackerPlugin::TrackEvent(Event eventType, Param paramType,
                                    const std::string& paramValue) {
  bool hasLevel = paramType == Param::Level;
  TelemetryParams values;
  if (hasLevel) values.Add("af_level", paramValue);
  TellAttribution(eventType, values);
  if (!PlayerIsKnown()) return;
  values = {};
  if (hasLevel) values.Add("fb_level", paramValue);
  FacebookPlugin::LogEvent(NamesOf(eventType).facebook, values);
  // Takes the bare level instead of a keyed value; an empty text makes LogEvent send the name
  // alone.
  InstallAttributionPlugin::LogEvent(NamesOf(eventType).installAttribution,
                                     hasLevel ? paramValue : "");
}

void EventTrackerPlugin::TrackPurchase(const std::string& productId, const std::string& currency,
                                       const std::string& revenue, int quantity) {
  TelemetryParams values;
  values.Add("af_content_id", productId);
  values.Add("af_currency", currency);
  values.Add("af_revenue", revenue);
  values.Add("af_quantity", quantity);
  TellAttribution(Event::Purchase, values);
  // The first service already has the revenue as text. The others need a number, so a price that
  // cannot be read as one goes to the first alone.
  std::optional<double> amount = Parse<double>(revenue);
  if (!PlayerIsKnown() || !amount) return;
  values = {};
  values.Add("fb_content_id", productId);
  values.Add("fb_num_items", quantity);
  FacebookPlugin::LogPurchase(float(*amount), currency, values);
  InstallAttributionPlugin::LogPurchase(productId, currency, *amount, quantity);
}
