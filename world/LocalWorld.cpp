/*
 * Puts the servers of one world together and fills them with the answers of the features. Those
 * register while the program's statics are initialised; a new world runs them all, and does so
 * again for each account that is new to it. Web requests go through authentication, then the
 * bundles, then the list of environments. Message bodies come from content files, translated once
 * for each player and kept.
 */
#include "world/LocalWorld.h"

#include <chrono>

#include "protocol/Chat.h"
#include "protocol/Definitions.h"
#include "protocol/Messages.h"
#include "protocol/Session.h"
#include "world/Pace.h"

namespace {

using AddAnswers = void (*)(LocalWorld&);

/// Of all features.
std::vector<AddAnswers>& AllAnswers() {
  // Made on first use: the Answers of other files are static objects too, and C++ doesn't fix
  // which file's statics come first.
  static std::vector<AddAnswers> answers;
  return answers;
}

constexpr const char* kEnvironments = "/environments.json";

/// Which authentication services there are: this one.
std::string ListEnvironments(const std::string& address) {
  return R"({"local": {"name": "Local world", "default": true, "url": ")" + address +
         R"(", "forum": ")" + address + "/forum\"}}";
}

}  // namespace

LocalWorld::Answers::Answers(AddAnswers add) { AllAnswers().push_back(add); }

// Members come into being in the header's order, not this one's: Speaking reads settings and
// certificate, so both must stay declared before game and chat.
LocalWorld::LocalWorld(Settings given)
    : settings(std::move(given)),
      certificate(settings.isSecure ? std::optional(Certificate::Make()) : std::nullopt),
      authentication(settings.secret),
      game(Speaking(Server::packets, Server::AuthRequest::PacketId, settings.ports.game, "game")),
      chat(Speaking(Chat::packets, Chat::InitRequest::PacketId, settings.ports.chat, "chat")),
      web_({.answer = [this](const HttpRequest& request) { return Answer(request); },
            .certificate = certificate,
            .port = settings.ports.web}) {
  for (AddAnswers add : AllAnswers()) add(*this);
  authentication.AddWorld("Local world", game.Url());  // open for players
  authentication.AddWorld("Ancient world", game.Url() + "/ancient", "of another age");
}

void LocalWorld::TurnTo(int account) {
  if (account == player_) return;
  others_[player_] = {std::move(shared_), std::move(initialState)};
  player_ = account;
  game.TurnTo(account);
  chat.TurnTo(account);
  // Asked before others_[account] below, which makes an entry and would let every account seem
  // known. A known one gets back what was put aside for him and needs no second round of adding.
  const bool isKnown = others_.contains(account);
  std::tie(shared_, initialState) = std::move(others_[account]);
  if (isKnown) return;
  for (AddAnswers add : AllAnswers()) add(*this);
}

// The key holds no type, so one name must be read as the same type throughout. The reference stays
// good, since a map doesn't move its entries when others join.
const std::string& LocalWorld::BodyOf(const std::string& name, const std::string& type) const {
  std::lock_guard lock(reading_);
  const std::pair<int, std::string> key(player_, name);
  const auto known = bodies_.find(key);
  if (known != bodies_.end()) return known->second;
  const std::filesystem::path file = settings.content / "world" / (name + ".json");
  std::string body = detail::ReadMessageFile(file, type, player_);
  if (type == TypeName(typeid(Server::UpdateGameDefinitions))) {
    auto definitions = ReadBody<Server::UpdateGameDefinitions>(body);
    Pace::Apply(definitions);
    // With 3'600'000 in the file and a clock at 1'700'000'000'000, an offer ends at
    // 1'700'003'600'000; 0 stays 0. The result is kept, so the end doesn't move with later reads.
    for (Server::StoreBundleDefinition& offer : definitions.storeBundles) {
      // It ends so long after the world's beginning.
      if (offer.endTime > 0) offer.endTime += Now();
      if (offer.premiumEndTime > 0) offer.premiumEndTime += Now();
      for (Server::StoreBundlePremiumTier& tier : offer.tiers) {
        if (tier.discountResetTime > 0) tier.discountResetTime += Now();
      }
    }
    ByteBuffer shortened;
    WriteBody(definitions, shortened);
    body = std::string_view(shortened);
  }
  return bodies_[key] = std::move(body);
}

PacketServer::Settings LocalWorld::Speaking(PacketTypes types, std::int32_t login,
                                            std::uint16_t port, const std::string& name) {
  return {.types = types,
          .login = login,
          .certificate = certificate,
          .port = port,
          .log = [this, name](const std::string& line) { settings.log(name + ": " + line); }};
}

HttpAnswer LocalWorld::Answer(const HttpRequest& request) {
  std::optional<HttpAnswer> answer = authentication.Answer(request);
  if (!answer) answer = bundles.Answer(request);
  // The target is compared whole, so one with a query doesn't match. The list needs full
  // addresses, built from the host that the client has asked for.
  if (!answer && request.target == kEnvironments && request.headers.contains("Host")) {
    std::string scheme = certificate ? "https://" : "http://";
    answer = {200, ListEnvironments(scheme + request.headers.at("Host"))};
  }
  if (!answer) answer = {404};
  const std::string page = request.target.substr(0, request.target.find('?'));
  settings.log(request.method + " " + page + ": " + std::to_string(answer->status));
  return *answer;
}

std::int64_t LocalWorld::Now() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

LocalWorld::Ports LocalWorld::UsedPorts() const {
  // Takes what follows the last colon: a URL that ends in :8443 gives 8443.
  auto port = [](const std::string& url) {
    return std::uint16_t(std::stoi(url.substr(url.rfind(':') + 1)));
  };
  return {port(game.Url()), port(chat.Url()), port(WebUrl())};
}

std::map<std::string, std::string> LocalWorld::ClientSettings() const {
  return {{"authentication_ServerList", WebUrl() + kEnvironments},
          {"authentication_ClientCredential", authentication.clientCredential}};
}
