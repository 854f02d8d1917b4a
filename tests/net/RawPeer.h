#pragma once

#include <chrono>
#include <string>
#include <string_view>

/// A server for one client at a time that says just what it is told, right or wrong. What it waits
/// for, it waits for ten seconds at most.
class RawPeer {
 public:
  static constexpr std::chrono::seconds kPatience{10};

  enum class Address { IPv4, IPv6 };

  explicit RawPeer(Address address = Address::IPv4);
  ~RawPeer();
  RawPeer(const RawPeer&) = delete;

  std::string Url() const;

  /// Waits for the client and returns its request.
  std::string Accept();
  /// Accepts the client as a sound server does.
  void AcceptWebSocket();
  /// What a sound server answers to a client's request.
  static std::string AnswerTo(const std::string& request);

  /// Returns how much was sent: less than all when the client has gone or does not read.
  std::size_t Send(std::string_view bytes, std::chrono::milliseconds patience = kPatience);
  /// As many bytes as wanted, or fewer when the client has gone.
  std::string Read(std::size_t count);
  void FinishSending();
  void Close();

 private:
  const Address address_;
  int listener_ = -1, client_ = -1;
};
