#pragma once

#include "model/chat/ChatState.h"

/// Whether a text is as long as the chat's server wants it. Nobody knows before the login.
enum class TextLength { Unknown, Fits, TooShort, TooLong };

TextLength LengthOf(const std::string& text,
                    OptionalRecord<Chat::InputFilter> Chat::ChatSettings::*limits);
