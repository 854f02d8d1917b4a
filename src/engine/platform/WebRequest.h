#pragma once

#include <atomic>
#include <map>
#include <string>
#include <vector>

#include "engine/values/Ref.h"
#include "engine/values/Task.h"

/// What to ask a web server for. `file://` addresses read a file the same way. Where the server
/// says that it is elsewhere, the request follows, but never from https to http, and not at all
/// with an "Authorization": then that answer is the end.
struct WebRequest {
  struct FormPart {
    std::string name;
    std::string content;
    std::string fileName = {};  // makes it a file part
    std::string contentType = {};
  };

  std::string address;
  std::string method = {};  // empty: POST where there is something to send, else GET
  std::vector<std::pair<std::string, std::string>> headers = {};
  std::string body = {};
  std::vector<FormPart> form = {};  // sent as multipart/form-data in place of the body
  double timeout = 0;               // in seconds, for the whole; 0 waits for as long as bytes come
  int longestStall = 30;            // in seconds without a byte, after which it has failed
  std::size_t largestAnswer = 64 << 20;  // in bytes; what brings more has failed
};

/// The answer to a request, complete once `done` is set, between two frames. Letting go of it
/// earlier cancels the request.
class WebResponse {
 public:
  bool done = false;
  int status = 0;     // 0 when no server answered
  std::string error;  // why there is no answer; a server's refusal is a status, not an error
  bool timedOut = false;
  std::map<std::string, std::string> headers;  // names in lower case
  std::string body;
  std::atomic<float> progress = 0;  // 0 to 1, where the server said how much will come

  bool Succeeded() const { return done && error.empty() && status < 400; }
};

/// Sends requests on a thread of its own and hands the answers over between frames.
class Web {
 public:
  static Ref<const WebResponse> Send(WebRequest request);
  /// Lets a task wait: `co_await Web::Done(response);`
  static Wait Done(Ref<const WebResponse> response);
  static std::string Escape(std::string_view text);

  /// For the frame loop.
  static void DeliverResponses();
};
