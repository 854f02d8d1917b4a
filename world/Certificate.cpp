/*
 * Makes a self-signed certificate with a new P-256 key and returns both as PEM text. Make fills in
 * the certificate and signs it last, because the signature covers everything set before. Owned
 * frees the OpenSSL objects even where Require throws.
 */
#include "world/Certificate.h"

#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <memory>
#include <random>
#include <stdexcept>

namespace {

struct Free {
  void operator()(EVP_PKEY* key) const { EVP_PKEY_free(key); }
  void operator()(X509* certificate) const { X509_free(certificate); }
  void operator()(X509_EXTENSION* extension) const { X509_EXTENSION_free(extension); }
  void operator()(BIO* text) const { BIO_free(text); }
};
template <class T>
using Owned = std::unique_ptr<T, Free>;

void Require(bool done) {
  if (!done) throw std::runtime_error("Cannot make a certificate");
}

template <class Write>
std::string Pem(const Write& write) {
  Owned<BIO> text(BIO_new(BIO_s_mem()));
  Require(write(text.get()));
  char* bytes = nullptr;
  // The bytes belong to the BIO, so they are copied into the string before it is freed.
  long length = BIO_get_mem_data(text.get(), &bytes);
  return std::string(bytes, length);
}

}  // namespace

Certificate Certificate::Make(const std::string& names, int days) {
  constexpr long kDay = 24 * 60 * 60;
  Owned<EVP_PKEY> key(EVP_EC_gen("P-256"));
  Owned<X509> x509(X509_new());
  Require(key && x509);
  X509_set_version(x509.get(), X509_VERSION_3);
  // Starting a day back allows for clocks that are behind. For days = -2 the certificate runs from
  // three days ago to two days ago: expired, but with its start before its end.
  X509_gmtime_adj(X509_getm_notBefore(x509.get()), days > 0 ? -kDay : (days - 1) * kDay);
  X509_gmtime_adj(X509_getm_notAfter(x509.get()), days * kDay);
  X509_set_pubkey(x509.get(), key.get());

  // By its own name, whoever trusts several finds the right one.
  const std::string title = "Local world " + std::to_string(std::random_device()());
  X509_NAME* name = X509_get_subject_name(x509.get());
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_UTF8,
                             reinterpret_cast<const unsigned char*>(title.c_str()), -1, -1, 0);
  // Issuer and subject are the same, as it is signed with its own key.
  X509_set_issuer_name(x509.get(), name);
  // Takes names in OpenSSL's notation, such as "DNS:localhost"; text that it can't parse gives
  // null and Require throws.
  Owned<X509_EXTENSION> alternatives(
      X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, names.c_str()));
  Require(alternatives && X509_add_ext(x509.get(), alternatives.get(), -1));
  Require(X509_sign(x509.get(), key.get(), EVP_sha256()));

  return {Pem([&](BIO* text) { return PEM_write_bio_X509(text, x509.get()); }), Pem([&](BIO* text) {
            return PEM_write_bio_PrivateKey(text, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
          })};
}
