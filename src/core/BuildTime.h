#pragma once

#include <cstdint>
#include <string>

/// When this program was built and from what, as the build wrote it down beside it.
namespace BuildTime {

/// For people, in UTC: "05/03/2018 14:22". Empty where it is not known.
std::string BuildTimeString();
/// In milliseconds since 1970; 0 where it is not known.
std::int64_t BuildTimeMS();
/// Larger for newer sources; "1" where it is not known.
std::string BuildNumber();

}  // namespace BuildTime
