#include "net/websocket/SocketThread.h"

#include <openssl/ssl.h>

#include <asio/executor_work_guard.hpp>
#include <asio/io_context.hpp>
#include <thread>

#include "net/websocket/WebSocketLogger.h"

namespace {

class Runner {
 public:
  explicit Runner(asio::io_context& context) : context_(context) {
    OPENSSL_init_ssl(0, nullptr);  // here, so that at exit it outlives the thread that uses it
    thread_ = std::thread([this] { Run(); });
  }
  ~Runner() {
    context_.stop();
    thread_.join();
  }

 private:
  void Run() {
    auto work = asio::make_work_guard(context_);
    while (!context_.stopped()) {
      try {
        context_.run();
      } catch (const std::exception& error) {
        WebSocketLogger::Log(WebSocketLogger::LogLevel::Fatal, "Socket thread: {0}", error.what());
      }
    }
  }

  asio::io_context& context_;
  std::thread thread_;
};

}  // namespace

asio::io_context& SocketThread::Context() {
  static asio::io_context& context = *new asio::io_context(1);  // sockets may outlive the thread
  static Runner runner(context);
  return context;
}
