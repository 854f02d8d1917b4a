/*
 * Runs one io_context on a background thread from the first use until the program exits. What a
 * handler throws is kept under a mutex until LogErrors takes it and logs it on the caller's
 * thread.
 */
#include "net/websocket/SocketThread.h"

#include <openssl/ssl.h>

#include <asio/executor_work_guard.hpp>
#include <asio/io_context.hpp>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/platform/Log.h"

namespace {

std::mutex mutex;  // guards the errors
std::vector<std::exception_ptr> errors;

class Runner {
 public:
  explicit Runner(asio::io_context& context) : context_(context) {
    OPENSSL_init_ssl(0, nullptr);  // here, so that at exit it outlives the thread that uses it
    thread_ = std::thread([this] { Run(); });
  }
  ~Runner() {
    // Has to come before the join, which would otherwise wait forever: the work guard keeps run()
    // from returning when idle.
    context_.stop();
    thread_.join();
  }

 private:
  void Run() {
    auto work = asio::make_work_guard(context_);
    // An exception leaves run() without stopping the context, so the loop enters it again and the
    // other sockets go on.
    while (!context_.stopped()) {
      try {
        context_.run();
      } catch (...) {
        std::lock_guard lock(mutex);
        errors.push_back(std::current_exception());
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

void SocketThread::LogErrors() {
  std::vector<std::exception_ptr> taken;
  {
    std::lock_guard lock(mutex);
    taken.swap(errors);
  }
  for (const std::exception_ptr& error : taken) Log::Exception("The socket thread", error);
}
