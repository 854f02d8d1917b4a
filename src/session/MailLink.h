#pragma once

#include <string>
#include <string_view>

enum class Strings : std::int32_t;

/// The address with which the player's own mail program opens a mail that is written already.
std::string MailLink(Strings to, Strings subject, std::string_view body);
