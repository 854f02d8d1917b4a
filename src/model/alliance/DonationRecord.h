#pragma once

#include "definitions/Definition.h"
#include "protocol/Monument.h"

/// What a member gave for the monument at one time.
class DonationRecord : public Server::DonationRecord {
 public:
  explicit DonationRecord(const Server::DonationRecord& record)
      : Server::DonationRecord(record),
        Resources(definitions::ByKind(resources, &Server::ResourceAmount::type,
                                      &Server::ResourceAmount::amount)) {}

  DictionaryWithDefault<::Resources, std::int64_t> Resources;
};
