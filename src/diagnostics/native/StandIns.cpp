/*
 * Registers handlers under the class names of the native plug-ins, so that calls to those classes
 * are answered inside the program. Listeners write each call to the record and answer nothing.
 * Event classes answer with objects that gather their parameters as text, which the record reads
 * through toString when such an object is passed to a listener. Device and crash service only
 * answer and leave no line. Store and social network are registered by functions of their own.
 */
#include "diagnostics/native/StandIns.h"

#include "core/BuildTime.h"
#include "diagnostics/native/StandInRecord.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"

namespace {

using Arguments = std::vector<NativeValue>;

/// Takes everything it is told, and has nothing to answer.
void ProvideListener(const std::string& className) {
  // The handler runs after this function has returned, so it captures its own copy of the name.
  NativeBridge::Provide(
      className, [className](const std::string& method, const Arguments& arguments) -> NativeValue {
        StandInRecord::Add(className, method, arguments);
        return {};
      });
}

/// Objects that collect parameters: "boot {buildVersion: 1.0, ...}".
NativeObject MakeEvent(const std::string& type) {
  // The lambda can't change what it captures by value, but it can change the text behind a shared
  // pointer, and copies of the lambda go on writing to the same text.
  auto parameters = std::make_shared<std::string>();
  return NativeBridge::MakeObject(
      [type, parameters](const std::string& method, const Arguments& arguments) -> NativeValue {
        // Has to come first: toString brings no arguments, and at(0) below would throw.
        if (method == "toString") return type + " {" + *parameters + "}";
        // Whatever the method's name, the call counts as adding a pair of strings; another type
        // makes std::get throw. After ("a", "1") and ("b", "2") the text is "a: 1, b: 2".
        if (!parameters->empty()) *parameters += ", ";
        *parameters +=
            std::get<std::string>(arguments.at(0)) + ": " + std::get<std::string>(arguments.at(1));
        return {};
      });
}

NativeValue AnswerForDevice(const std::string& method, const Arguments&) {
  if (method == "IsKeyboardVisible") return false;
  const DeviceFacts& device = Device::facts;
  if (method == "GetDeviceCountryCode")
    return device.language;  // as the server's languages have it
  // Language "en" and country "US" give "en_US". Methods not tested for above end here too and get
  // the country.
  return method == "GetDeviceLocale" ? device.language + "_" + device.country : device.country;
}

NativeValue AnswerForCrashService(const std::string& method, const Arguments&) {
  if (method == "getVersionCode") return BuildTime::BuildNumber();
  if (method == "getVersionName") return std::string(Application::version);
  if (method == "getSdkName") return "StandIn";
  if (method == "getSdkVersion") return "1";
  return {};
}

}  // namespace

void StandIns::Provide() {
  // Comes before the handlers are registered, so that no call of this run is wiped from the
  // record.
  StandInRecord::Clear();
  NativeBridge::Provide("com.keldra.ashenreach3.VNPluginInterface", &AnswerForDevice);
  NativeBridge::Provide("com.keldra.ashenreach3.crashes.CrashService", &AnswerForCrashService);
  for (const char* events : {"com.keldra.ashenreach3.analytics.AnalyticsEvent",
                             "com.keldra.ashenreach3.marketing.Event"}) {
    // The method's name is ignored: a call to these classes yields a new event whose type is the
    // first argument, which must be a string.
    NativeBridge::Provide(events, [](const std::string&, const Arguments& arguments) {
      return NativeValue(MakeEvent(std::get<std::string>(arguments.at(0))));
    });
  }
  ProvideListener("com.keldra.ashenreach3.analytics.VNAnalyticsInterface");
  ProvideListener("com.keldra.ashenreach3.webview.VNWebViewInterface");
  ProvideListener("com.keldra.ashenreach3.marketing.Attribution");
  ProvideListener("com.keldra.ashenreach3.marketing.InstallAttribution");
  ProvideStore();
  ProvideSocialNetwork();
}
