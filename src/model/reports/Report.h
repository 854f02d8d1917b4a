#pragma once

#include <string>

#include "definitions/Definition.h"

enum class ReportTypes : std::int32_t;
namespace Server {
struct Report;
}

/// Something that happened to the player, as his inbox lists it. Those that tell more derive from
/// it.
class Report {
 public:
  explicit Report(const Server::Report& record);
  virtual ~Report() = default;

  ReportTypes Type;
  std::int64_t TimeStamp;  // in milliseconds since 1970
  std::string ID;
  bool Read;        // the player has opened it
  LabelMap Labels;  // those of its kind
  ImageMap Images;
};
