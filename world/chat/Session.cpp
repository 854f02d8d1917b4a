// The login to the chat.
#include "protocol/Chat.h"
#include "protocol/ProtoHash.h"
#include "world/LocalWorld.h"

namespace {

const LocalWorld::Answers session([](LocalWorld& world) {
  // The state is read once, when the answer is registered, and is the same for each login.
  world.chat.On<Chat::InitRequest>([&world, state = world.Read<Chat::InitResponse>("chat")](
                                       PacketServer::Client& client, const auto& request) {
    using Chat::ConnectionError;
    // A refused login counts as handled, as nothing is thrown: the client learns the reason from
    // the response and stays connected.
    if (request.protoHash != Chat::ProtoHash) {
      return client.Push(Chat::InitResponse{.error = ConnectionError::BAD_VERSION});
    }
    if (!world.authentication.Accepts(request.accessToken)) {
      return client.Push(Chat::InitResponse{.error = ConnectionError::INVALID_AUTH});
    }
    client.isLoggedIn = true;
    client.Push(state);
  });
});

}  // namespace
