#pragma once

#include <cstddef>
#include <stdexcept>
#include <string>

/// A body that cannot be read, or a message that cannot be written. The text says what is wrong and
/// where: the record, the numbers of the fields on the way, the position in the body.
class ProtocolError : public std::runtime_error {
 public:
  enum class Fault {
    Truncated,    // ends inside a field, or a length points past the end
    Overlong,     // a number of more bytes than any number has
    WireType,     // a field of the schema in a form that it cannot have
    Enumeration,  // no member of the field's enumeration
    Nesting,      // records in records without end
    Size,         // records by the million in a small body
  };

  ProtocolError(Fault fault, const std::string& text) : std::runtime_error(text), fault(fault) {}

  const Fault fault;
};
