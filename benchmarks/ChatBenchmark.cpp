// A room of the chat in which ten thousand things were said: what it costs to open it, and to
// scroll in it while others go on talking.
#include "PlayedGame.h"
#include "engine/widgets/ScrollView.h"
#include "enums/GuiPageIdentifier.h"
#include "model/chat/ChatState.h"
#include "ui/pages/MenuSystem.h"

namespace {

// Logs a played game in to the chat, fills the room "hunters" with one big page of messages and
// then reports processor time by hand for two uses of it. One benchmark switches to that room from
// another, the other scrolls in it while new messages arrive. Both share the one Game that Prepare
// makes, so messages added by the second stay in the room for whatever runs later.
constexpr int kMessages = 10'000;
constexpr int kFramesPerMessage = 6;  // ten new ones in a second

// The number decides everything, so the same number gives the same message: 8 is from "c3" (8 % 3
// is 2), has the long text (8 % 4 is 0) and comes 8000 after message 0.
Chat::Message Said(int number) {
  return {.messageId = "m" + std::to_string(number),
          .playerId = number % 3 ? "c3" : "c6",
          .time = 1'700'000'000'000 + number * 1000,
          .translations = {{.language = "en",
                            .content = "Line " + std::to_string(number) +
                                       (number % 4 ? ""
                                                   : ", which is longer than most others: it "
                                                     "tells of the way over the northern hills "
                                                     "and of all that one meets there.")}},
          .originalLanguage = "en",
          .tharnumPlayerId = number % 3 ? "3" : "6"};
}

/// The player looks at the chat.
class Game : public PlayedGame {
 public:
  Game() {
    // The function keeps a pointer to this game, which is why Prepare never deletes it.
    ServerConnection::AccessToken = {kNoOwner,
                                     [this] { return world_.authentication.NewAccessToken(); }};
    SceneObject::New("chat").Add<ChatState>();
    ChatState::Instance->Connect();
    Until([] { return ChatState::Instance->LoginCompleted; });
    Chat::Messages page;
    for (int i = 0; i < kMessages; ++i) page.messages.push_back(Said(i));
    LongRoom().OnMessages(page);
    MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_chat_messenger});
    for (int i = 0; i < 300; ++i) Frame();
  }
  static ChatRoom& LongRoom() { return *ChatState::Instance->JoinedChatRooms.At("hunters"); }
};

void Prepare() {
  [[maybe_unused]] static Game* game = new Game;
}  // for as long as the program runs

void OpenALongRoom(benchmark::State& state) {
  Prepare();
  for (auto _ : state) {
    // The other room gets five frames to settle, so that its own cost stays out of the time taken
    // below.
    ChatState::Instance->ShowRoom("maerwyn");
    for (int i = 0; i < 5; ++i) Game::Frame();
    const double start = Game::ProcessorTime();
    ChatState::Instance->ShowRoom("hunters");
    Game::Frame();
    state.SetIterationTime(Game::ProcessorTime() - start);
  }
}

/// One frame, with a part of a new message's cost.
void ScrollWhileOthersTalk(benchmark::State& state) {
  Prepare();
  ChatState::Instance->ShowRoom("hunters");
  for (int i = 0; i < 5; ++i) Game::Frame();
  // Skips inactive objects, so the messenger page must be open and the room shown by now; the view
  // is used below without another check.
  ScrollView* view = nullptr;
  for (const auto& one : Scenes::FindAll<ScrollView>(SceneObject::Inactive::Skipped)) {
    if (one->Name() == "messages") view = one.get();
  }
  int frame = 0;
  double longest = 0;
  for (auto _ : state) {
    const double start = Game::ProcessorTime();
    // Turns round every 300 frames: -12 for frames 0 to 299, +12 for 300 to 599, and so on.
    view->Shift({0, frame / 300 % 2 ? 12.0f : -12.0f});
    // Numbers go on after the 0 to 9999 of the first page: frame 6 brings m10006, frame 12 brings
    // m10012.
    if (++frame % kFramesPerMessage == 0) Game::LongRoom().OnNotifyMessage(Said(kMessages + frame));
    Game::Frame();
    const double took = Game::ProcessorTime() - start;
    longest = std::max(longest, took);
    state.SetIterationTime(took);
  }
  // The mean hides the one frame in six that takes in a message, so the worst is told too; times
  // are in seconds, hence the 1000.
  state.counters["longest ms"] = longest * 1000;
}

BENCHMARK(OpenALongRoom)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(ScrollWhileOthersTalk)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
