#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <thread>

/// A web server for one test, on a loopback port that the system chose.
class HttpPeer {
 public:
  struct Request {
    std::string method, target, body;
    std::map<std::string, std::string> headers;
  };
  struct Answer {
    int status = 200;
    std::string body = {};
    std::map<std::string, std::string> headers = {};
    bool silent = false;  // never answers
  };

  explicit HttpPeer(std::function<Answer(const Request&)> answer);
  ~HttpPeer();

  std::string Address() const { return "http://127.0.0.1:" + std::to_string(port_); }

 private:
  struct Impl;
  std::shared_ptr<Impl> impl_;
  int port_ = 0;
  std::thread thread_;
};
