/*
 * Turns every event of a socket into a line of text and queues it in told, so that tests can
 * compare what happened, and in which order, with plain strings. The waiting methods drive the
 * socket themselves by calling Update. Next takes one text from the front, while RestOfConnection
 * takes them all.
 */
#include "TestSocket.h"

#include <thread>

using namespace std::chrono_literals;

TestSocket::TestSocket(const std::string& url) : WebSocket(url, "chat") {
  auto keep = [this](std::string what) {
    return [this, what](std::string_view payload) { told.push_back(what + std::string(payload)); };
  };
  OnOpen += {this, [this] { told.push_back("open"); }};
  OnMessage += {this, keep("binary ")};
  OnTextMessage += {this, keep("text ")};
  OnPing += {this, keep("ping ")};
  OnPong += {this, keep("pong ")};
  OnError += {this, [this](const WebSocketException& error) {
                told.push_back("error " + std::string(error.what()));
              }};
  OnClose += {this, [this](int code, const std::string& reason) {
                told.push_back("close " + std::to_string(code) + " " + reason);
              }};
}

std::string TestSocket::Next() {
  if (!WaitUntil([this] { return !told.empty(); })) return "nothing";
  std::string first = std::move(told.front());
  told.pop_front();
  return first;
}

std::string TestSocket::RestOfConnection() {
  WaitUntil([this] { return ConnectionState() == State::Closed; });
  std::string all;
  // The exchange leaves told empty, so the next connection starts without leftovers.
  for (const std::string& event : std::exchange(told, {})) all += (all.empty() ? "" : ", ") + event;
  return all;
}

bool TestSocket::WaitUntil(const std::function<bool()>& condition) {
  auto end = std::chrono::steady_clock::now() + 60s;
  // Update runs before the first check, so even a condition that already holds costs one Update.
  for (Update(); !condition(); Update()) {
    if (std::chrono::steady_clock::now() > end) return false;
    std::this_thread::sleep_for(100us);
  }
  return true;
}
