#pragma once

#include <exception>

#include "engine/language/Format.h"

namespace Server {
enum class AccountType : std::int32_t;
}

/// The telemetry events of starting, logging in, downloading and being connected. Names and values
/// are what the analytics service knows.
class MetricsCollector {
 public:
  static void Boot();
  static void GameplayStarted(bool completedFTUE);
  static void ApplicationPaused();
  static void ApplicationResumed();
  static void ApplicationLaunchedFromPushNotification();

  /// A status is a member of the enumeration in which the answer tells it.
  static void BeginAuthentication();
  static void SendGuestLoginRequest(bool force);
  static void ReceivedGuestLoginResponse(const FormatArgument& status);
  static void SendAccountLoginRequest();
  static void ReceivedAccountLoginResponse(const FormatArgument& status);
  static void SendRefreshTokenRequest();
  static void ReceivedRefreshTokenResponse(const FormatArgument& status);
  static void SendServerListRequest();
  static void ReceivedServerListResponse(const FormatArgument& status);
  static void SendRequestNewsletter(bool request);
  static void EnteredGame(Server::AccountType accountType, const std::string& sessionId);

  static void DownloadStarted(const std::string& downloadPath, bool firstTime);
  static void BundleDownload(const std::string& bundleName);
  static void PriorityDownloadComplete(int bundlesDownloaded, int totalBundles, TimeSpan duration);
  static void FullDownloadComplete(const FormatArgument& status, int bundlesDownloaded,
                                   int totalBundles, TimeSpan duration);

  /// From any thread. The type is that of the connection, "Game" or "Chat".
  static void ConnectedToServer(const FormatArgument& type);
  static void DisconnectedFromServer(const FormatArgument& type, int closeCode,
                                     const std::string& message);
  static void ServerConnectionError(const FormatArgument& type, const std::exception& error);
};
