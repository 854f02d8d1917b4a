#pragma once

#include <cstddef>
#include <string_view>

/// Bytes that are being written. Growing takes memory only for what is written, and clearing keeps
/// it for the next use.
class ByteBuffer {
 public:
  ByteBuffer() = default;
  explicit ByteBuffer(std::string_view bytes) { Append(bytes); }
  ByteBuffer(ByteBuffer&& other) noexcept;
  ByteBuffer& operator=(ByteBuffer&& other) noexcept;
  ~ByteBuffer();

  char* data() { return data_; }
  std::size_t size() const { return size_; }
  operator std::string_view() const { return {data_, size_}; }
  void clear() { size_ = 0; }

  void Append(std::string_view bytes);

  /// For writing in place: the end of the bytes, with room for at least `size` more, and then the
  /// new end, which must lie in that room.
  char* Room(std::size_t size) {
    if (capacity_ - size_ < size) Grow(size);
    return data_ + size_;
  }
  char* EndOfRoom() { return data_ + capacity_; }
  void EndAt(const char* end) { size_ = end - data_; }

 private:
  void Grow(std::size_t size);

  char* data_ = nullptr;
  std::size_t size_ = 0;
  std::size_t capacity_ = 0;
};
