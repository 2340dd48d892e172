/*
 * Seals each secret with XChaCha20-Poly1305 under one random master key and keeps it in a file of
 * its own. Set, Get and Remove each read the master key anew, derive the file's name from it and
 * the secret's name, and wipe the key at the end. Only Set makes a key, when no whole one is
 * found.
 */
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

// The device's own key.
class MasterKey {
 public:
  explicit MasterKey(KeptFiles& keys) {
    keys.Read(kKeyFile, [this](std::string_view key) {
      if (key.size() == kKeyBytes) data_ = key;
      return key.size() == kKeyBytes;
    });
  }
  ~MasterKey() { sodium_memzero(data_.data(), data_.size()); }
  MasterKey(const MasterKey&) = delete;
  MasterKey& operator=(const MasterKey&) = delete;

  explicit operator bool() const { return !data_.empty(); }
  const unsigned char* data() const { return Raw(std::string_view(data_)); }

  // An unusable old key is put aside, not overwritten; secrets sealed under it do not open with
  // the new one. When the write fails, Set stops, so nothing is sealed under a key that is not
  // kept.
  bool Make(KeptFiles& keys) {
    keys.PutAside(kKeyFile);
    data_.resize(kKeyBytes);
    randombytes_buf(data_.data(), data_.size());
    return keys.Write({{kKeyFile, data_, true}});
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

// The layout is nonce, encrypted text, tag: a secret of 10 bytes takes 24 + 10 + 16 = 50. `key` is
// authenticated but not stored, so a file moved to another name does not open. The nonce must be
// new each time, since the cipher breaks when one repeats under the same master key.
std::string Seal(std::string_view key, std::string_view secret, const MasterKey& master) {
  std::string sealed(kNonceBytes + secret.size() + kSealBytes, '\0');
  randombytes_buf(sealed.data(), kNonceBytes);
  crypto_aead_xchacha20poly1305_ietf_encrypt(Raw(sealed) + kNonceBytes, nullptr, Raw(secret),
                                             secret.size(), Raw(key), key.size(), nullptr,
                                             Raw(sealed), master.data());
  return sealed;
}

bool Open(std::string_view key, std::string_view sealed, const MasterKey& master,
          std::string& secret) {
  // Keeps the subtraction below from wrapping: 39 bytes are refused, while 40 are an empty secret.
  if (sealed.size() < kNonceBytes + kSealBytes) return false;
  secret.resize(sealed.size() - kNonceBytes - kSealBytes);
  return crypto_aead_xchacha20poly1305_ietf_decrypt(
             Raw(secret), nullptr, nullptr, Raw(sealed) + kNonceBytes, sealed.size() - kNonceBytes,
             Raw(key), key.size(), Raw(sealed), master.data()) == 0;
}

}  // namespace

SecretStore::SecretStore(const Folder& folder)
    : secrets_(folder), keys_(Folder(folder.place() + "-keys")) {
  if (sodium_init() < 0) throw std::runtime_error("no source of chance for keys");
}

bool SecretStore::Set(std::string_view key, std::string_view secret) {
  // A missing secret equals nothing, not even an empty one.
  if (Get(key) == secret) return true;
  MasterKey master(keys_);
  if (!master && !master.Make(keys_)) return false;
  // Written to both versions, so the secret it replaces does not remain as the version before.
  return secrets_.Write({{master.FileOf(key), Seal(key, secret, master), true}});
}

std::optional<std::string> SecretStore::Get(std::string_view key) {
  const MasterKey master(keys_);
  if (!master) return {};
  std::string secret;
  const auto take = [&](std::string_view sealed) { return Open(key, sealed, master, secret); };
  if (secrets_.Read(master.FileOf(key), take) != KeptFiles::Found::Whole) return {};
  return secret;
}

bool SecretStore::Remove(std::string_view key) {
  const MasterKey master(keys_);
  return !master || secrets_.Remove(master.FileOf(key));
}

}  // namespace platform::storage
