/*
 * Encrypts texts with AES-256-GCM under a key kept in a file, and decrypts them again. A protected
 * text is the mark followed by the Base64 form of nonce, tag and encrypted bytes. A failure in any
 * step travels on as an empty string. Protect makes the key if there is none, whereas Unprotect
 * only reads it, since a new key could not open an old text.
 */
#include "session/ProtectedText.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>
#include <optional>

#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Log.h"

namespace {

constexpr int kKeySize = 32, kNonceSize = 12, kTagSize = 16;
constexpr std::string_view kMark = "VP1:";  // begins every protected text

using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(const std::string& text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

std::string Random(int size) {
  std::string bytes(size, 0);
  return RAND_bytes(Bytes(bytes), size) == 1 ? bytes : "";
}

std::filesystem::path KeyFile() { return Folders::persistentData / "credentials.key"; }

std::string ReadKey() {
  const std::string key = Files::Read(KeyFile()).value_or("");
  // A file of any other length counts as no key. Key then makes a new one, under which earlier
  // texts no longer open.
  return key.size() == kKeySize ? key : "";
}

/// Made when it is first needed.
std::string Key() {
  std::string key = ReadKey();
  if (!key.empty()) return key;
  key = Random(kKeySize);
  // A key that could not be written is not used, because nothing could later decrypt what it had
  // encrypted.
  return !key.empty() && Files::Write(KeyFile(), key) ? key : "";
}

std::string ToBase64(const std::string& bytes) {
  // EVP_EncodeBlock writes 4 signs for every 3 bytes begun, and a closing zero. 28 bytes need 40
  // signs and the zero, and 28 / 3 * 4 + 5 gives exactly 41.
  std::string text(bytes.size() / 3 * 4 + 5, 0);
  text.resize(EVP_EncodeBlock(Bytes(text), Bytes(bytes), int(bytes.size())));
  return text;
}

std::string FromBase64(const std::string& text) {
  std::string bytes(text.size() / 4 * 3 + 3, 0);
  const int size = EVP_DecodeBlock(Bytes(bytes), Bytes(text), int(text.size()));
  // EVP_DecodeBlock counts the padding as bytes: 40 signs ending in == yield 30, of which 28 are
  // real. It returns -1 for a malformed text, which ends as an empty string.
  const int padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
  bytes.resize(std::max(size - padding, 0));
  return bytes;
}

/// The nonce, the tag and the encrypted text.
std::string Encrypt(const std::string& secret, const std::string& key) {
  // GCM must not see the same nonce twice under one key, so every text gets a fresh one that is
  // stored with it.
  const std::string nonce = Random(kNonceSize);
  if (key.empty() || nonce.empty()) return "";
  const Context context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
  std::string encrypted(secret.size(), 0), tag(kTagSize, 0);
  int size = 0, rest = 0;
  // The tag can be fetched only after the final step, hence the order.
  const bool isDone =
      EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(nonce)) &&
      EVP_EncryptUpdate(context.get(), Bytes(encrypted), &size, Bytes(secret),
                        int(secret.size())) &&
      EVP_EncryptFinal_ex(context.get(), Bytes(encrypted) + size, &rest) &&
      EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, kTagSize, tag.data());
  return isDone ? nonce + tag + encrypted : "";
}

std::string Decrypt(const std::string& bytes, const std::string& key) {
  // The length is checked before the cuts below, as substr throws when it starts beyond the end.
  if (key.empty() || bytes.size() < kNonceSize + kTagSize) return "";
  const std::string nonce = bytes.substr(0, kNonceSize);
  std::string tag = bytes.substr(kNonceSize, kTagSize);
  const std::string encrypted = bytes.substr(kNonceSize + kTagSize);
  const Context context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
  std::string secret(encrypted.size(), 0);
  int size = 0, rest = 0;
  // The tag has to be set before the final step, which compares it. What EVP_DecryptUpdate has
  // written is unverified until then, so it is returned only if the whole chain succeeds.
  const bool isDone =
      EVP_DecryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(nonce)) &&
      EVP_DecryptUpdate(context.get(), Bytes(secret), &size, Bytes(encrypted),
                        int(encrypted.size())) &&
      EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, kTagSize, tag.data()) &&
      EVP_DecryptFinal_ex(context.get(), Bytes(secret) + size, &rest);
  return isDone ? secret : "";
}

}  // namespace

std::string ProtectedText::Protect(const std::string& secret) {
  if (secret.empty()) return "";
  const std::string encrypted = Encrypt(secret, Key());
  if (!encrypted.empty()) return std::string(kMark) + ToBase64(encrypted);
  Log::Warning("The login can't be kept: there is no key to protect it with");
  return "";
}

std::string ProtectedText::Unprotect(const std::string& stored) {
  if (!stored.starts_with(kMark)) return stored;
  return Decrypt(FromBase64(stored.substr(kMark.size())), ReadKey());
}
