// What is packed or enciphered comes from outside too: it is refused, or opens to bytes that pack again to the same.
#include "engine/base/cipher.h"

#include <cstdint>
#include <cstdlib>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace engine;
  const std::string key(32, 'k'), start(16, 's');
  std::string bytes(reinterpret_cast<const char*>(data), size);
  Gunzip(bytes, 1 << 20);
  if (Gunzip(Gzip(bytes)) != bytes) std::abort();
  if (auto plain = DecryptAes256Cbc(bytes, key, start); plain && EncryptAes256Cbc(*plain, key, start) != bytes) std::abort();
  if (auto plain = DecryptAes128Ecb(bytes, start); plain && EncryptAes128Ecb(*plain, start) != bytes) std::abort();
  if (FromBase64(ToBase64(bytes)) != bytes) std::abort();
  FromBase64(bytes);
  return 0;
}
