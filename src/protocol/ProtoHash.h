#pragma once

#include <string_view>

/// The versions of the schema that this client speaks. The client names them when it logs in, and a
/// server that speaks another one refuses it: change them only together with the servers.
namespace Server {
inline constexpr std::string_view ProtoHash = "c3577eac62c99fab5e6a585b8732e6fb";
}
namespace Chat {
inline constexpr std::string_view ProtoHash = "5b1f6c0de0a94be2b7a4d1b0f2c98e37";
}
