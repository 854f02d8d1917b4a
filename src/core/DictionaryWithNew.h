#pragma once

#include "engine/language/Dictionary.h"

/// A Dictionary through which readers and writers meet at the same value, whoever comes first:
/// `labels[LabelTypes::Name]` makes the value that nobody has asked for yet.
template <class Key, class Value>
using DictionaryWithNew = Dictionary<Key, Value>;
