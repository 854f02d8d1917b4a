// The chat: everybody who lives in this world talks there, answers the player and comes to his
// rooms.
#include <algorithm>
#include <map>
#include <set>
#include <stdexcept>

#include "protocol/Chat.h"
#include "protocol/ProtoHash.h"
#include "world/Pace.h"
#include "world/Search.h"
#include "world/game/Players.h"

namespace {

using Chat::PlayerRole;
using Chat::RoomAccess;
using Chat::RoomType;
using Client = PacketServer::Client;
using Id = std::optional<std::string>;

constexpr const char* kMe = "c1";
// The constructor has to have found him among the Players, for MembersOf looks up everybody in a
// room.
constexpr const char* kNewcomer = "c7";
constexpr const char* kWorld = "Veshmoor";
constexpr std::size_t kPage = 10;  // messages at a time
// In milliseconds, before Pace::Of adapts it.
constexpr int kReplyTime = 4000;

/// Who plays is kMe, whatever the number of his account.
std::string ChatIdOf(const std::string& player) { return "c" + player.substr(0, player.find('.')); }

/// What the client sees of a player here.
Chat::Player InChat(const Server::Player& player) {
  using Chat::PlayerStatus;
  // The chat has an id of its own, the part before the dot with a "c" in front: "12.3" becomes
  // "c12", and "12" without a dot does too.
  const std::string& id = player.playerId;
  const bool isThere = player.isOnline || player.isMe;
  return {.playerId = ChatIdOf(id),
          .playerName = player.name,
          .playerIsOnline = isThere ? PlayerStatus::ONLINE : PlayerStatus::OFFLINE,
          .tharnumId = kWorld,
          .tharnumPlayerId = id};
}

// The state of the chat as one player sees it, and the answers to his requests. An answer pushes
// to the client that asked, and throws to refuse. What others do later, such as replying or asking
// to enter, is started with After and reaches the client through Tell, as there is no request to
// answer then. Such acts run like answers, one at a time, so nothing here is locked. A throw holds
// back the messages pushed so far, but what was already changed here stays changed.
class Talk {
 public:
  explicit Talk(LocalWorld& world);

  void LogIn(Client& client, const Chat::InitRequest& request);
  void Say(Client& client, const Chat::SendMessage& said);
  void SayTo(Client& client, const Chat::SendPrivateMessage& said);
  void Share(Client& client, const Chat::SendBookmarkMessage& shared);
  void SendHistory(Client& client, const Chat::RequestMessages& request);

  void Create(Client& client, const Chat::CreateRoomRequest& request);
  void Delete(Client& client, const Chat::DeleteRoomRequest& request);
  void Join(Client& client, const Chat::JoinRoom& request);
  void Leave(Client& client, const Chat::LeaveRoom& request);
  void Pin(Client& client, const Chat::PinRoom& request);

  void Admit(Client& client, const Chat::ActJoinRoomRequest& request);
  void Kick(Client& client, const Chat::KickPlayer& request);
  void Unban(Client& client, const Chat::UnbanPlayer& request);
  void ChangeRole(Client& client, const Chat::RequestPlayerRoleChange& request);

  void Mute(Client& client, const Chat::MutePlayer& request);
  void SendMuted(Client& client, const Chat::RequestMutedPlayers& request);
  void Save(Client& client, const Chat::SaveMessage& request);
  void Forget(Client& client, const Chat::RemoveSavedMessage& request);
  void SendSaved(Client& client, const Chat::RequestSavedMessages& request);
  void FindPlayers(Client& client, const Chat::SearchPlayersRequest& request);
  void FindRooms(Client& client, const Chat::SearchRoomsRequest& request);

 private:
  // Throws for a room that is not there, which makes the request fail.
  Chat::Room& RoomOf(const Id& id) { return rooms_.at(id.value_or("")); }
  // Null for who has no entry. The pointer leads into room.players and is good until somebody is
  // added to or erased from that list.
  static Chat::Role* RoleIn(Chat::Room& room, const std::string& player);
  static bool IsIn(Chat::Room& room, const std::string& player);
  static void Enter(Chat::Room& room);
  void FollowAlliance(const std::string& allianceId, const std::vector<std::string>& members);
  Chat::Room& RoomOfAlliance(const std::string& allianceId,
                             const std::vector<std::string>& members);
  /// The request fails for who may not decide about the room.
  Chat::Room& RoomToRun(const Id& id);
  std::vector<Chat::Player> MembersOf(const Chat::Room& room) const;
  /// With its last messages.
  Chat::RoomData Tell(const Chat::Room& room) const;

  Chat::NotifyMessage Add(Chat::Room& room, const std::string& player, Chat::Message message);
  void ReplyLater(const std::string& roomId);
  void Reply(const std::string& roomId);
  void AskToEnter(const std::string& roomId);

  LocalWorld& world_;
  // Read through world_, which therefore has to be declared before it.
  const std::vector<Chat::Message> replies_ = world_.Read<Chat::Messages>("chat_replies").messages;
  Chat::ChatSettings settings_;
  // By chat id. Whoever appears in a room, as a member or as one who asks or is banned, needs an
  // entry here.
  std::map<std::string, Chat::Player> players_;
  // A reference to a room stays valid while others are added or erased, as a map does not move its
  // entries.
  std::map<std::string, Chat::Room> rooms_;
  std::set<std::string> muted_;
  std::vector<std::string> saved_;
  std::string language_ = "en", allianceId_;  // of the player
  // They count messages, replies and rooms made, and do not go back, so the id of a deleted room
  // is not given out again.
  std::size_t said_ = 0, replied_ = 0, made_ = 0;
};

Talk::Talk(LocalWorld& world) : world_(world) {
  auto state = world.Read<Chat::InitResponse>("chat");
  settings_ = *state.chatSettings;
  Players& players = world.Shared<Players>();
  players_[kMe] = InChat(players.Me());
  // The others are numbered from 2 without a gap: the first number that is missing ends the
  // search.
  for (int id = 2; const auto* player = players.Find(std::to_string(id)); ++id) {
    Chat::Player one = InChat(*player);
    players_[*one.playerId] = std::move(one);
  }
  // A new name goes into the record and to the client. Messages said before keep the old one,
  // which Add has copied into them.
  players.renamed = [this](const Server::Player& player) {
    Chat::Player& one = players_.at(kMe);
    one.playerName = player.name;
    world_.chat.Tell(Chat::NotifyPlayerStatus{.player = {one}});
  };
  allianceId_ = players.Me().allianceId;
  players.allianceWatchers.push_back([this, &players](const std::string& allianceId) {
    // The members are gathered now, while the watcher is called, and the id is copied, since the
    // reference may be gone when the act runs.
    const auto follow = [this, allianceId, members = players.MembersOf(allianceId)] {
      FollowAlliance(allianceId, members);
    };
    // Without a wait, but still through After, so that the rooms change in the chat's turn and not
    // in the middle of an answer.
    world_.chat.After(std::chrono::milliseconds(0), follow);
  });
  for (Chat::Room& room : state.rooms) {
    // Stored times are relative to the start: one of -60 comes to lie 60 before now. Within a room
    // they have to ascend, as SendHistory relies on it.
    for (Chat::Message& message : room.messages) message.time += LocalWorld::Now();
    rooms_[room.roomId.value()] = std::move(room);
  }
}

Chat::Role* Talk::RoleIn(Chat::Room& room, const std::string& player) {
  const auto role =
      std::ranges::find_if(room.players, [&](const auto& one) { return one.playerId == player; });
  return role == room.players.end() ? nullptr : &*role;
}

bool Talk::IsIn(Chat::Room& room, const std::string& player) {
  const Chat::Role* role = RoleIn(room, player);
  // An entry alone is not enough, since those who have asked or are banned have one too. The
  // comparison needs the roles to be numbered by rank.
  return role && role->playerRole >= PlayerRole::USER;
}

/// The player does, if he is not there.
void Talk::Enter(Chat::Room& room) {
  if (!IsIn(room, kMe)) room.players.push_back({.playerId = kMe, .playerRole = PlayerRole::USER});
}

/// Out of the rooms of his former alliance, and into that of the new one.
void Talk::FollowAlliance(const std::string& allianceId, const std::vector<std::string>& members) {
  allianceId_ = allianceId;
  for (auto& [id, room] : rooms_) {
    const bool isForMembers = room.roomScope == Chat::RoomScope::ALLIANCE;
    // Leaves alone the rooms that are not for an alliance, those of the new alliance, and those he
    // is not in.
    if (!isForMembers || room.allianceId == allianceId || !IsIn(room, kMe)) continue;
    // Only his entry goes. The room stays with its messages and is found again should he come
    // back.
    std::erase_if(room.players, [](const auto& one) { return one.playerId == kMe; });
    world_.chat.Tell(Chat::NotifyLeftRoom{.roomId = id, .playerId = kMe});
  }
  // He has left his alliance without joining another, so there is no room to enter.
  if (allianceId.empty()) return;
  Chat::Room& room = RoomOfAlliance(allianceId, members);
  Enter(room);
  world_.chat.Tell(Tell(room));
}

Chat::Room& Talk::RoomOfAlliance(const std::string& allianceId,
                                 const std::vector<std::string>& members) {
  for (auto& [id, room] : rooms_) {
    // The type tells the alliance's own room from those that its members have made with Create,
    // which may carry the same allianceId.
    if (room.roomType == RoomType::STREAM && room.allianceId == allianceId) return room;
  }
  const std::string id = "alliance-" + allianceId;
  Chat::Room& room = rooms_[id] = {.roomId = id,
                                   .roomName = "",
                                   .roomType = RoomType::STREAM,
                                   .roomScope = Chat::RoomScope::ALLIANCE,
                                   .allianceId = allianceId};
  // The members count just for a new room; one that is found keeps the list it has.
  for (const std::string& member : members) {
    room.players.push_back({.playerId = ChatIdOf(member), .playerRole = PlayerRole::USER});
  }
  return room;
}

Chat::Room& Talk::RoomToRun(const Id& id) {
  Chat::Room& room = RoomOf(id);
  const Chat::Role* mine = RoleIn(room, kMe);
  // Who merely takes part is refused like a stranger. An answer that gets past this may rely on
  // the player having a role in the room.
  if (!mine || mine->playerRole < PlayerRole::MODERATOR) throw std::runtime_error("not his room");
  return room;
}

std::vector<Chat::Player> Talk::MembersOf(const Chat::Room& room) const {
  std::vector<Chat::Player> members;
  // Takes in everybody with an entry, whatever his role, and throws if players_ lacks one of them.
  for (const Chat::Role& role : room.players) members.push_back(players_.at(*role.playerId));
  return members;
}

Chat::RoomData Talk::Tell(const Chat::Room& room) const {
  // Shortens a copy, so that SendHistory still finds the older messages. Of 25, the first 15 are
  // dropped here and the last 10 go out.
  Chat::Room record = room;
  if (record.messages.size() > kPage) {
    record.messages.erase(record.messages.begin(), record.messages.end() - kPage);
  }
  return {.room = record, .players = MembersOf(room)};
}

void Talk::LogIn(Client& client, const Chat::InitRequest& request) {
  using Chat::ConnectionError;
  // A login that is refused here or below is answered and not thrown, so the client gets the
  // reason. isLoggedIn stays as it was.
  if (request.protoHash != Chat::ProtoHash) {
    return client.Push(Chat::InitResponse{.error = ConnectionError::BAD_VERSION});
  }
  if (!world_.authentication.Accepts(request.accessToken)) {
    return client.Push(Chat::InitResponse{.error = ConnectionError::INVALID_AUTH});
  }
  client.isLoggedIn = true;
  language_ = request.languageCode;
  Chat::InitResponse state{.player = players_[kMe],
                           .chatSettings = settings_,
                           .mutedPlayerIds = {muted_.begin(), muted_.end()},
                           .savedMessageIds = saved_};
  for (auto& [id, room] : rooms_) {
    if (!IsIn(room, kMe)) continue;
    // Copied before the count is cleared, so that the client still learns how many were unread.
    state.rooms.push_back(*Tell(room).room);
    room.unreadMessageCount = 0;  // nobody tells what he reads: what he has got counts as read
  }
  for (const auto& [id, player] : players_) state.players.push_back(player);
  client.Push(state);
  // Has to follow the push, so that the answer to the login lies before the session and does not
  // count as missed. On a new connection the answer takes place 0 and the session begins at 1.
  client.BeginSession();
}

// What is said.

Chat::NotifyMessage Talk::Add(Chat::Room& room, const std::string& player, Chat::Message message) {
  // Counted over all rooms, since SendSaved looks for a message by its id alone.
  message.messageId = "n" + std::to_string(++said_);
  message.playerId = player;
  message.playerName = players_.at(player).playerName.value();
  message.tharnumPlayerId = players_.at(player).tharnumPlayerId;
  // Whatever time the message came with is replaced. Being the latest, it belongs at the end,
  // which keeps the room in order of time.
  message.time = LocalWorld::Now();
  room.messages.push_back(message);
  return {.roomId = room.roomId, .message = std::move(message)};
}

/// A line in the player's language and, as well as this world can, in another one.
Chat::Message Spoken(const std::string& text, const std::string& language) {
  // French is paired with English, and any other language with French: "Hello" in "de" gets a
  // second version, "(fr) Hello". The time is left at 0 because Add sets it.
  const std::string other = language == "fr" ? "en" : "fr";
  return {.time = 0,
          .translations = {{.language = language, .content = text},
                           {.language = other, .content = "(" + other + ") " + text}},
          .originalLanguage = language};
}

void Talk::Say(Client& client, const Chat::SendMessage& said) {
  Chat::Room& room = RoomOf(said.roomId);
  if (!IsIn(room, kMe)) throw std::runtime_error("is not in that room");
  // The player's own message comes back to him through the push, with the id and the time that Add
  // gave it.
  client.Push(Add(room, kMe, Spoken(said.message.value(), language_)));
  ReplyLater(*room.roomId);
}

void Talk::SayTo(Client& client, const Chat::SendPrivateMessage& said) {
  const std::string other = said.playerId.value();
  // One room serves for all that he and the other say in private, whether it came with the stored
  // state or was made here.
  const auto isWithHim = [&](auto& entry) {
    return entry.second.roomType == RoomType::PRIVATE_MESSAGE && IsIn(entry.second, other);
  };
  auto known = std::ranges::find_if(rooms_, isWithHim);
  if (known == rooms_.end()) {
    // Throws for somebody unknown before a room is made for him. For "c3" the id is "with-c3".
    const std::string id = "with-" + players_.at(other).playerId.value();
    known = rooms_
                .insert({id,
                         {.roomId = id,
                          .roomName = "",
                          .roomType = RoomType::PRIVATE_MESSAGE,
                          .roomAccess = RoomAccess::INVITE,
                          .players = {{.playerId = other, .playerRole = PlayerRole::USER}}}})
                .first;
  }
  // Needed for a new room, which holds just the other so far, and for an old one that the player
  // has left.
  Enter(known->second);
  // The room goes first, so that the client knows it when the message arrives, and before Add, so
  // that it does not contain that message already. An empty message just opens the room.
  client.Push(Tell(known->second));
  if (!said.message.empty()) {
    client.Push(Add(known->second, kMe, Spoken(said.message, language_)));
    ReplyLater(known->first);
  }
}

void Talk::Share(Client& client, const Chat::SendBookmarkMessage& shared) {
  // A bookmark has no text to translate, and nobody replies to it.
  client.Push(Add(RoomOf(shared.roomId), kMe, {.time = 0, .bookmark = shared.bookmark}));
}

void Talk::ReplyLater(const std::string& roomId) {
  // Keeps the id and not the room, which may be deleted before the time has passed.
  world_.chat.After(std::chrono::milliseconds(Pace::Of(kReplyTime)), [=, this] { Reply(roomId); });
}

/// Somebody of the room does; in that of the world, anybody.
void Talk::Reply(const std::string& roomId) {
  const auto room = rooms_.find(roomId);
  if (room == rooms_.end()) return;
  std::vector<std::string> others;
  for (const auto& [id, player] : players_) {
    const bool isHeard = room->second.roomScope == Chat::RoomScope::THARNUM;
    // Neither the player himself nor anybody he has muted replies. If that leaves nobody, the room
    // stays silent and no turn is used up.
    if (id == kMe || muted_.contains(id)) continue;
    if (isHeard || IsIn(room->second, id)) others.push_back(id);
  }
  if (others.empty()) return;
  const std::size_t turn = replied_++;
  world_.chat.Tell(
      Add(room->second, others[turn % others.size()], replies_[turn % replies_.size()]));
}

void Talk::SendHistory(Client& client, const Chat::RequestMessages& request) {
  const std::vector<Chat::Message>& all = RoomOf(request.roomId).messages;
  // The first message that is not older than asked for; it is left out itself. If all are older,
  // the page ends with the last one.
  const auto end = std::ranges::find_if(
      all, [&](const Chat::Message& one) { return one.time >= request.beforeTime; });
  // Goes back one page, but not past the beginning. With 25 messages and a request for those
  // before number 15, counted from 0, it sends 5 to 14; the next request gets 0 to 4 and is told
  // that this is the end.
  const auto begin = end - std::min<std::ptrdiff_t>(kPage, end - all.begin());
  client.Push(Chat::Messages{
      .roomId = request.roomId, .messages = {begin, end}, .isEndOfHistory = begin == all.begin()});
}

// Rooms.

void Talk::Create(Client& client, const Chat::CreateRoomRequest& request) {
  // Compares with all rooms, also those he is not in, and heeds capitals, unlike the search.
  const bool isTaken = std::ranges::any_of(
      rooms_, [&](const auto& entry) { return entry.second.roomName == request.roomName; });
  if (isTaken) throw std::runtime_error("that name is taken");
  const std::string id = "made" + std::to_string(++made_);
  Chat::Room& room = rooms_[id] = {.roomId = id,
                                   .roomName = request.roomName,
                                   .roomType = RoomType::ROOM,
                                   .roomScope = request.roomScope,
                                   .roomAccess = request.roomAccess,
                                   .players = {{.playerId = kMe, .playerRole = PlayerRole::OWNER}}};
  if (request.roomScope == Chat::RoomScope::THARNUM) room.tharnumId = kWorld;
  if (request.roomScope == Chat::RoomScope::ALLIANCE) {
    // By this FollowAlliance knows that he has to leave the room when he changes his alliance.
    room.allianceId = allianceId_;
  }
  for (const std::string& player : request.playerIds) {
    room.players.push_back({.playerId = player, .playerRole = PlayerRole::USER});
  }
  if (!request.welcomeMessage.empty()) {
    room.welcomeMessage = Spoken(request.welcomeMessage, language_);
  }
  client.Push(Tell(room));
  // Where one has to ask, somebody soon does, which gives the player a request to decide about.
  if (request.roomAccess != RoomAccess::REQUEST) return;
  world_.chat.After(std::chrono::milliseconds(Pace::Of(kReplyTime)), [=, this] { AskToEnter(id); });
}

void Talk::AskToEnter(const std::string& roomId) {
  const auto room = rooms_.find(roomId);
  // The room may have been deleted meanwhile, or he may have been invited when it was made. Any
  // role he has there, even a mere request, keeps him from asking again.
  if (room == rooms_.end() || RoleIn(room->second, kNewcomer)) return;
  // The entry holds the request until Admit accepts or rejects it.
  room->second.players.push_back({.playerId = kNewcomer, .playerRole = PlayerRole::REQUESTED});
  world_.chat.Tell(Chat::NotifyJoinRoomRequest{
      .roomId = roomId, .playerId = {kNewcomer}, .player = {players_[kNewcomer]}});
}

void Talk::Delete(Client& client, const Chat::DeleteRoomRequest& request) {
  // A copy, as the room and its own id are gone after the erase while the message still needs it.
  const std::string id = RoomToRun(request.roomId).roomId.value();
  rooms_.erase(id);
  client.Push(Chat::NotifyDeleteRoom{.roomId = id});
}

/// Whoever has to ask is let in a little later.
void Talk::Join(Client& client, const Chat::JoinRoom& request) {
  Chat::Room& room = RoomOf(request.roomId);
  if (room.roomAccess == RoomAccess::INVITE) throw std::runtime_error("only for the invited");
  const auto enter = [this, &room] {
    Enter(room);
    return Tell(room);
  };
  // An open room is the answer itself. Otherwise the request is acknowledged at once, and the room
  // follows through Tell when the time has passed.
  if (room.roomAccess == RoomAccess::OPEN) return client.Push(enter());
  world_.chat.After(std::chrono::milliseconds(Pace::Of(kReplyTime)),
                    [=, this] { world_.chat.Tell(enter()); });
}

void Talk::Leave(Client&, const Chat::LeaveRoom& request) {
  Chat::Room& room = RoomOf(request.roomId);
  const Chat::Role* mine = RoleIn(room, kMe);
  // An owner has to hand the room over with ChangeRole or delete it, or nobody would own it.
  if (!mine || mine->playerRole == PlayerRole::OWNER) throw std::runtime_error("can't leave");
  std::erase_if(room.players, [](const auto& one) { return one.playerId == kMe; });
}

void Talk::Pin(Client&, const Chat::PinRoom& request) {
  std::vector<std::string>& pinned = players_[kMe].pinnedRoomIds;
  // Taken out first, so that a room pinned twice is listed once and moves to the end: from a, b,
  // pinning a again gives b, a.
  std::erase(pinned, request.roomId.value());
  if (!request.unPin) pinned.push_back(*request.roomId);
}

// Who is in them.

void Talk::Admit(Client& client, const Chat::ActJoinRoomRequest& request) {
  Chat::Room& room = RoomToRun(request.roomId);
  for (const std::string& player : request.playerIds) {
    // Looked up anew for each player, because a rejection erases an entry and so spoils earlier
    // pointers.
    Chat::Role* role = RoleIn(room, player);
    if (!role || role->playerRole != PlayerRole::REQUESTED) throw std::runtime_error("didn't ask");
    if (request.reject) {
      std::erase_if(room.players, [&](const auto& one) { return one.playerId == player; });
      client.Push(Chat::NotifyJoinRoomRequest{
          .roomId = room.roomId, .playerId = {player}, .rejected = true});
    } else {
      role->playerRole = PlayerRole::USER;
      client.Push(Chat::NotifyJoinedRoom{.roomId = room.roomId, .player = players_.at(player)});
      // Having been let in, he counts among those who may reply.
      ReplyLater(*room.roomId);
    }
  }
}

void Talk::Kick(Client& client, const Chat::KickPlayer& request) {
  Chat::Room& room = RoomToRun(request.roomId);
  Chat::Role* role = RoleIn(room, request.targetPlayerId.value());
  // Neither the owner nor a moderator can be sent away, and so the player can't remove himself
  // here.
  if (!role || role->playerRole >= PlayerRole::MODERATOR) throw std::runtime_error("can't go");
  if (request.applyBan) {
    // The entry stays as a record of the ban until Unban removes it; without a ban it is erased
    // below.
    role->playerRole = PlayerRole::BANNED;
    return client.Push(Chat::NotifyPlayerRole{.playerId = role->playerId,
                                              .roomId = room.roomId,
                                              .newRole = PlayerRole::BANNED,
                                              .oldRole = PlayerRole::USER,
                                              .actingPlayerId = kMe});
  }
  client.Push(Chat::NotifyLeftRoom{.roomId = room.roomId, .playerId = request.targetPlayerId});
  std::erase_if(room.players,
                [&](const auto& one) { return one.playerId == request.targetPlayerId; });
}

void Talk::Unban(Client& client, const Chat::UnbanPlayer& request) {
  Chat::Room& room = RoomToRun(request.roomId);
  // Erases the entry instead of making him a member again: he is free to come back but is not in
  // the room, which is why the client is told that he has left.
  std::erase_if(room.players,
                [&](const auto& one) { return one.playerId == request.targetPlayerId; });
  client.Push(Chat::NotifyLeftRoom{.roomId = room.roomId, .playerId = request.targetPlayerId});
}

/// A room has one owner: who hands it over helps to run it from then on.
void Talk::ChangeRole(Client& client, const Chat::RequestPlayerRoleChange& request) {
  Chat::Room& room = RoomToRun(request.roomId);
  const auto change = [&](const std::string& player, PlayerRole role) {
    Chat::Role* now = RoleIn(room, player);
    if (!now) throw std::runtime_error("is not there");
    // Before the new role is set, as the message also needs the old one.
    client.Push(Chat::NotifyPlayerRole{.playerId = player,
                                       .roomId = room.roomId,
                                       .newRole = role,
                                       .oldRole = now->playerRole,
                                       .actingPlayerId = kMe});
    now->playerRole = role;
  };
  const bool isHandedOver = request.newRole == PlayerRole::OWNER;
  // A moderator gets past RoomToRun, too, but can't give away what belongs to the owner. That
  // check also makes sure that RoleIn finds the player.
  if (isHandedOver && RoleIn(room, kMe)->playerRole != PlayerRole::OWNER) {
    throw std::runtime_error("is not his to give");
  }
  // The new owner comes first: if he is not in the room this throws, and the player keeps his own
  // role. Otherwise the client gets two messages, one for either change.
  change(request.playerId.value(), request.newRole);
  if (isHandedOver) change(kMe, PlayerRole::MODERATOR);
}

// What the player keeps, and whom he looks for.

void Talk::Mute(Client&, const Chat::MutePlayer& request) {
  // Throws for an unknown player, so that SendMuted can look up whoever is in muted_.
  const std::string player = players_.at(request.playerId.value()).playerId.value();
  // Muting twice changes nothing. The casts are there because erase and insert return different
  // types, which the two branches may not.
  request.unmute ? void(muted_.erase(player)) : void(muted_.insert(player));
}
void Talk::SendMuted(Client& client, const Chat::RequestMutedPlayers&) {
  Chat::MutedPlayers answer;
  for (const std::string& player : muted_) answer.mutedPlayers.push_back(players_.at(player));
  client.Push(answer);
}

void Talk::Save(Client&, const Chat::SaveMessage& request) {
  // The same id may be kept twice; SendSaved still gives the message once, and Forget removes
  // both.
  saved_.push_back(request.savedMessageId.value());
}
void Talk::Forget(Client&, const Chat::RemoveSavedMessage& request) {
  std::erase(saved_, request.savedMessageId.value());
}
void Talk::SendSaved(Client& client, const Chat::RequestSavedMessages&) {
  Chat::RequestSavedMessageResult answer;
  // The answer follows the order of the rooms' ids and not that of saving. What was said in a
  // deleted room is missing, though its id stays in saved_.
  for (const auto& [id, room] : rooms_) {
    std::ranges::copy_if(room.messages, std::back_inserter(answer.messages), [&](const auto& one) {
      return std::ranges::count(saved_, one.messageId.value()) > 0;
    });
  }
  client.Push(answer);
}

void Talk::FindPlayers(Client& client, const Chat::SearchPlayersRequest& request) {
  Chat::SearchPlayersResponse answer{.searchPattern = request.searchPattern};
  for (const auto& [id, player] : players_) {
    // A limit of 0 or less means none. Once it is reached the loop runs on but adds nobody;
    // players come in the order of their ids, and he may find himself.
    const bool isFull = request.limit > 0 && int(answer.results.size()) >= request.limit;
    const bool fits = Holds(*player.playerName, *request.searchPattern);
    if (fits && !isFull) answer.results.push_back(player);
  }
  client.Push(answer);
}

void Talk::FindRooms(Client& client, const Chat::SearchRoomsRequest& request) {
  Chat::SearchRoomsResponse answer{.searchPattern = request.searchPattern};
  for (const auto& [id, room] : rooms_) {
    // Leaves out private talks, the alliances' own rooms and those for the invited. What is found
    // comes with its last page of messages, whether he is in it or not.
    const bool isOpen = room.roomType == RoomType::ROOM && room.roomAccess != RoomAccess::INVITE;
    const bool fits = Holds(*room.roomName, *request.searchPattern);
    if (fits && isOpen) answer.results.push_back(*Tell(room).room);
  }
  client.Push(answer);
}

const LocalWorld::Answers talk([](LocalWorld& world) {
  // Shared by the answers, each of which holds it, so it lives as long as one of them is
  // registered.
  const auto talk = std::make_shared<Talk>(world);
  // The kind of message is deduced from the method's second parameter, so an answer can't be
  // registered for the wrong one. A new method of Talk is not called until it is listed below.
  const auto on = [&]<class Message>(void (Talk::*answer)(Client&, const Message&)) {
    world.chat.On<Message>(std::bind_front(answer, talk));
  };
  on(&Talk::LogIn);
  on(&Talk::Say);
  on(&Talk::SayTo);
  on(&Talk::Share);
  on(&Talk::SendHistory);
  on(&Talk::Create);
  on(&Talk::Delete);
  on(&Talk::Join);
  on(&Talk::Leave);
  on(&Talk::Pin);
  on(&Talk::Admit);
  on(&Talk::Kick);
  on(&Talk::Unban);
  on(&Talk::ChangeRole);
  on(&Talk::Mute);
  on(&Talk::SendMuted);
  on(&Talk::Save);
  on(&Talk::Forget);
  on(&Talk::SendSaved);
  on(&Talk::FindPlayers);
  on(&Talk::FindRooms);
});

}  // namespace
