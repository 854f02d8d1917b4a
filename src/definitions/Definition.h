#pragma once

#include "core/DictionaryWithDefault.h"
#include "definitions/KindMap.h"
#include "protocol/Shared.h"

/// A record of the game's static data: all that the server's record has, and its texts, pictures,
/// figures, flags and sounds by their kind:
///
///   definition->priority, definition->Labels[LabelTypes::Name],
///   definition->Images[ImageTypes::Icon]
template <class Record>
struct Definition;

using LabelMap = KindMap<Server::Label, &Server::Label::type, &Server::Label::id>;
using ImageMap = KindMap<Server::Image, &Server::Image::type, &Server::Image::crc>;
using StatMap = KindMap<Server::Stat, &Server::Stat::type, &Server::Stat::value>;
using FlagMap = KindMap<Server::Flag, &Server::Flag::type, &Server::Flag::value>;
using SoundMap = KindMap<Server::Sfx, &Server::Sfx::type, &Server::Sfx::crc>;

namespace definitions {

// Each of these adds its map where the record has the list, which goes over into it.
template <class Record>
struct WithLabels {
  explicit WithLabels(Record&) {}
};
template <class Record>
requires requires(Record r) { r.label; }
struct WithLabels<Record> {
  explicit WithLabels(Record& r) : Labels(std::move(r.label)) {}
  LabelMap Labels;
};

template <class Record>
struct WithImages {
  explicit WithImages(Record&) {}
};
template <class Record>
requires requires(Record r) { r.image; }
struct WithImages<Record> {
  explicit WithImages(Record& r) : Images(std::move(r.image)) {}
  ImageMap Images;  // asset ids
};

template <class Record>
struct WithStats {
  explicit WithStats(Record&) {}
};
template <class Record>
requires requires(Record r) { r.stat; }
struct WithStats<Record> {
  explicit WithStats(Record& r) : Stats(std::move(r.stat)) {}
  StatMap Stats;
};

template <class Record>
struct WithFlags {
  explicit WithFlags(Record&) {}
};
template <class Record>
requires requires(Record r) { r.flag; }
struct WithFlags<Record> {
  explicit WithFlags(Record& r) : Flags(std::move(r.flag)) {}
  FlagMap Flags;
};

template <class Record>
struct WithSounds {
  explicit WithSounds(Record&) {}
};
template <class Record>
requires requires(Record r) { r.sfx; }
struct WithSounds<Record> {
  explicit WithSounds(Record& r) : Sounds(std::move(r.sfx)) {}
  SoundMap Sounds;  // asset ids
};

/// By key, where a record pairs keys with values otherwise; the last one of a key counts.
template <class Element, class Key, class Value>
DictionaryWithDefault<Key, Value> ByKind(const std::vector<Element>& list, Key Element::*key,
                                         Value Element::*value) {
  DictionaryWithDefault<Key, Value> map;
  for (const Element& element : list) map.Set(element.*key, element.*value);
  return map;
}

/// The text of a definition's label, or that of an error where it has none.
std::string GetString(const LabelMap& labels, LabelTypes label);

/// The definitions made of a list of records, in its order.
template <class T, class Record>
std::vector<T> MakeAll(std::vector<Record> records) {
  return std::vector<T>(std::make_move_iterator(records.begin()),
                        std::make_move_iterator(records.end()));
}

}  // namespace definitions

template <class Record>
struct Definition : Record,
                    definitions::WithLabels<Record>,
                    definitions::WithImages<Record>,
                    definitions::WithStats<Record>,
                    definitions::WithFlags<Record>,
                    definitions::WithSounds<Record> {
  explicit(false) Definition(Record record)
      : Record(std::move(record)),
        definitions::WithLabels<Record>(static_cast<Record&>(*this)),
        definitions::WithImages<Record>(static_cast<Record&>(*this)),
        definitions::WithStats<Record>(static_cast<Record&>(*this)),
        definitions::WithFlags<Record>(static_cast<Record&>(*this)),
        definitions::WithSounds<Record>(static_cast<Record&>(*this)) {}
};
