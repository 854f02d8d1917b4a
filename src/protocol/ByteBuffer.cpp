/*
 * Owns one malloc block, which moves by swapping, grows by realloc and is freed by the destructor.
 */
#include "protocol/ByteBuffer.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <new>
#include <utility>

ByteBuffer::ByteBuffer(ByteBuffer&& other) noexcept { *this = std::move(other); }

ByteBuffer& ByteBuffer::operator=(ByteBuffer&& other) noexcept {
  std::swap(data_, other.data_);
  std::swap(size_, other.size_);
  std::swap(capacity_, other.capacity_);
  return *this;
}

ByteBuffer::~ByteBuffer() { std::free(data_); }

void ByteBuffer::Append(std::string_view bytes) {
  // An empty view may hold a null pointer, which memcpy must not get.
  if (bytes.empty()) return;
  char* const end = Room(bytes.size());
  std::memcpy(end, bytes.data(), bytes.size());
  EndAt(end + bytes.size());
}

// realloc moves large buffers without copying them, and never touches what is not written.
void ByteBuffer::Grow(std::size_t size) {
  // Doubling keeps many small appends cheap: 10 bytes more on a full 256 give 512, but 1000 more
  // give 1256.
  const std::size_t capacity = std::max<std::size_t>({256, capacity_ * 2, size_ + size});
  void* const data = std::realloc(data_, capacity);
  if (!data) throw std::bad_alloc();
  data_ = static_cast<char*>(data);
  capacity_ = capacity;
}
