#pragma once

#include <string>

#include "engine/values/Handle.h"
#include "net/NetworkItem.h"

class AllianceData;
class Player;
namespace Server {
struct Subjugator;
struct Vassal;
}  // namespace Server

/// The player or alliance that holds another one as a vassal. Its views refresh whenever the
/// record of that player or alliance does.
class Subjugator : public NetworkItem {
 public:
  explicit Subjugator(const Server::Subjugator& record) { SetSubjugator(record); }

  std::string Id;
  bool IsPlayer = false;  // else an alliance

  void SetSubjugator(const Server::Subjugator& record);
  /// Empty until the record is there.
  std::string Name() const;
  void ShowProfile(bool showImmediately) const;

  bool Equals(const Player& player) const;
  bool Equals(const AllianceData& alliance) const;
  bool Equals(const Subjugator& other) const { return Id == other.Id; }

 private:
  Handle<NetworkItem> record_;  // whose updates are passed on
};

/// A player or alliance that another one holds.
class Vassal : public NetworkItem {
 public:
  explicit Vassal(const Server::Vassal& record);

  std::string Id;
  bool IsPlayer = false;  // else an alliance

  /// Empty while the record is not there; nobody asks for it.
  std::string Name() const;
  void ShowProfile(bool showImmediately) const;

  bool Equals(const Player& player) const;
  bool Equals(const AllianceData& alliance) const;
  bool IsSameThing(const Vassal& other) const { return Id == other.Id; }
  /// Alliances first, then by name.
  int CompareTo(const Vassal* other) const;
};
