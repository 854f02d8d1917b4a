/*
 * Makes MD5 digests as upper-case hexadecimal text; a file is first reduced to ASCII and then
 * hashed like any bytes.
 */
#include "engine/language/CRCUtils.h"

#include <openssl/evp.h>

#include <fstream>
#include <iterator>

#include "engine/language/NumberText.h"

std::string CRCUtils::GenerateHashFromData(std::string_view bytes) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  if (!EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr)) {
    throw std::runtime_error("No MD5 on this device");
  }
  std::string text;
  // Two digits for each byte, so 10 becomes "0A".
  for (unsigned i = 0; i < size; ++i) text += ToText(digest[i], "X2");
  return text;
}

std::string CRCUtils::GenerateHashFromFile(const std::string& path) {
  std::ifstream file;
  // Set before opening, so a missing file throws instead of hashing as an empty one.
  file.exceptions(std::ios::failbit | std::ios::badbit);
  file.open(path, std::ios::binary);
  std::string text{std::istreambuf_iterator<char>(file), {}};
  // A byte order mark must not change the hash.
  if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);

  std::string ascii;
  for (const Character& character : Characters(text)) {
    if (character.code < 0x80) {
      ascii += character.text;
    } else {
      ascii.append(character.Units(), '?');
    }
  }
  return GenerateHashFromData(ascii);
}
