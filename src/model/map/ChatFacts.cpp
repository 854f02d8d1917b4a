/*
 * Gives the three static callbacks of ChatFacts their one definition each.
 */
#include "model/map/ChatFacts.h"

Global<Callback<void(const std::string&)>> ChatFacts::JoinRoom;
Global<Callback<bool(const Chat::ChatBookmark&, const std::string&)>> ChatFacts::Share;
Global<Callback<bool(const std::string&)>> ChatFacts::CanShare;
