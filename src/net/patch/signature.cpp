/*
 * Checks an Ed25519 signature over a short text that ties the archive's SHA-256 to a program name
 * and a version, so that a signature made for one program or version doesn't pass for another.
 */
#include "net/patch/signature.h"

#include <openssl/evp.h>

#include <memory>

#include "engine/core/text.h"
#include "framework/patch/checksums.h"

namespace zarn::Moxa::Asset {

bool IsSigned(const std::string& archive, const std::string& program, int32_t version, const std::string& signature,
              const std::string& key) {
  const std::string sum = Sha256OfFile(archive);
  const std::string message = "update " + program + " " + std::to_string(version) + " " + sum;
  const auto keyBytes = FromBase64(Trim(key)), signatureBytes = FromBase64(Trim(signature));
  if (sum.empty() || !keyBytes || !signatureBytes) return false;
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> owner(
      EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, keyBytes->data(), keyBytes->size()), &EVP_PKEY_free);
  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
  // Ed25519 hashes the message itself, so the digest stays null and the one-shot call gets the
  // whole text. A key of the wrong length leaves owner null and ends here as false.
  return owner && EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, owner.get()) == 1 &&
         EVP_DigestVerify(context.get(), signatureBytes->data(), signatureBytes->size(),
                          reinterpret_cast<const uint8_t*>(message.data()), message.size()) == 1;
}

}  // namespace zarn::Moxa::Asset
