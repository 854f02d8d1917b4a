/*
 * Writes the traffic to a file, each line stamped with the milliseconds since LogStart. LogSend
 * remembers a message by its number and LogAck takes it out again to tell how long the answer
 * took. There is no timer: overdue messages are looked for only when a known acknowledgement
 * arrives.
 */
#include "net/ClientLogger.h"

#include "engine/language/Format.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"

namespace {

// The numbers in braces are not in order: the duration, argument 4, is printed before the
// direction and the operation.
constexpr std::string_view kLine = "[{0,-10}] [{1,7:N0}] [{4,6:N0}] {2} {3} \n";
constexpr TimeSpan kAckTimeout{15 * TimeSpan::kSecond};

std::int64_t Milliseconds(TimeSpan span) { return span.ticks / TimeSpan::kMillisecond; }

}  // namespace

void ClientLogger::LogStart(const std::string& fileName) {
  fileName_ = fileName;
  started_ = DateTime::UtcNow();
  Files::Write(Folders::temporaryCache / fileName_,
               Format(kLine, "Stamp", "Bytes", "I/O", "Operation", "Time"));
  Log(" = ", "Log Start  === " + ToText(started_), 0, {});
}

void ClientLogger::LogSend(std::string_view message, std::size_t size, int messageId) {
  std::string operation = Format("{0} ({1})", message, messageId);
  Log(" =>", operation, size, {});
  unacknowledged_[messageId] = {std::move(operation), DateTime::UtcNow()};
}

void ClientLogger::LogRecv(std::string_view message, std::size_t size, TimeSpan duration) {
  Log("<= ", message, size, duration);
}

void ClientLogger::LogAck(int messageId) {
  const Sent* sent = unacknowledged_.Find(messageId);
  // Nothing is written for a number that is unknown or was already reported as timed out.
  if (!sent) return;
  Log(" =<", sent->operation, 0, DateTime::UtcNow() - sent->at);
  unacknowledged_.Remove(messageId);
  LogFirstTimeout();
}

void ClientLogger::LogFirstTimeout() {
  for (auto& [id, sent] : unacknowledged_) {
    if (DateTime::UtcNow() - sent.at <= kAckTimeout) continue;
    Log(" =T", sent.operation, 0, kAckTimeout);
    unacknowledged_.Remove(id);
    // The removal may upset the loop, so it ends here; other overdue messages wait for the next
    // acknowledgement.
    return;
  }
}

void ClientLogger::Log(std::string_view direction, std::string_view operation, std::size_t size,
                       TimeSpan duration) {
  Files::Append(Folders::temporaryCache / fileName_,
                Format(kLine, Milliseconds(DateTime::UtcNow() - started_), size, direction,
                       operation, Milliseconds(duration)));
}
