#include "platform/storage/secret_store.h"

#include <sodium.h>

namespace platform::storage {
namespace {

constexpr std::size_t kKeyBytes = crypto_aead_xchacha20poly1305_ietf_KEYBYTES;
constexpr std::size_t kNonceBytes = crypto_aead_xchacha20poly1305_ietf_NPUBBYTES;
constexpr std::size_t kSealBytes = crypto_aead_xchacha20poly1305_ietf_ABYTES;
constexpr char kKeyFile[] = "secret.key";

const unsigned char* Raw(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* Raw(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

// The device's own key, wiped from memory after use.
class MasterKey {
 public:
  explicit MasterKey(const Folder& keys) {
    const auto bytes = keys.Read(kKeyFile);
    if (bytes && bytes->size() == kKeyBytes) data_ = bytes->view();
    if (bytes) sodium_memzero(bytes->vector().data(), bytes->size());
  }
  ~MasterKey() { sodium_memzero(data_.data(), data_.size()); }
  MasterKey(const MasterKey&) = delete;
  MasterKey& operator=(const MasterKey&) = delete;

  explicit operator bool() const { return !data_.empty(); }
  const unsigned char* data() const { return Raw(std::string_view(data_)); }

  bool Make(Folder& keys) {
    data_.resize(kKeyBytes);
    randombytes_buf(data_.data(), data_.size());
    return keys.Write(kKeyFile, std::string_view(data_));
  }

  // Where the secret of `name` lies; tells nothing about the name.
  std::string FileOf(std::string_view name) const {
    unsigned char digest[16];
    char hex[sizeof digest * 2 + 1];
    crypto_generichash(digest, sizeof digest, Raw(name), name.size(), data(), kKeyBytes);
    return std::string("secrets/") + sodium_bin2hex(hex, sizeof hex, digest, sizeof digest);
  }

 private:
  std::string data_;
};

}  // namespace

SecretStore::SecretStore(Folder folder)
    : folder_(std::move(folder)), keys_(folder_.place() + "-keys") {
  if (sodium_init() < 0) throw std::runtime_error("no source of chance for keys");
}

bool SecretStore::Set(std::string_view key, std::string_view secret) {
  MasterKey master(keys_);
  if (!master && !master.Make(keys_)) return false;

  std::string sealed(kNonceBytes + secret.size() + kSealBytes, '\0');
  randombytes_buf(sealed.data(), kNonceBytes);
  crypto_aead_xchacha20poly1305_ietf_encrypt(Raw(sealed) + kNonceBytes, nullptr, Raw(secret),
                                             secret.size(), Raw(key), key.size(), nullptr,
                                             Raw(sealed), master.data());
  return folder_.Write(master.FileOf(key), std::string_view(sealed));
}

std::optional<std::string> SecretStore::Get(std::string_view key) const {
  const MasterKey master(keys_);
  if (!master) return {};
  const auto sealed = folder_.Read(master.FileOf(key));
  if (!sealed || sealed->size() < kNonceBytes + kSealBytes) return {};

  std::string secret(sealed->size() - kNonceBytes - kSealBytes, '\0');
  const int foreign = crypto_aead_xchacha20poly1305_ietf_decrypt(
      Raw(secret), nullptr, nullptr, sealed->data() + kNonceBytes, sealed->size() - kNonceBytes,
      Raw(key), key.size(), sealed->data(), master.data());
  if (foreign) return {};
  return secret;
}

bool SecretStore::Remove(std::string_view key) {
  const MasterKey master(keys_);
  return !master || folder_.Remove(master.FileOf(key));
}

}  // namespace platform::storage
