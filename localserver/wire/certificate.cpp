/*
 * Makes the server's private key and the matching self-signed certificate with OpenSSL.
 * `KeepOrMakeKey` supplies the key as PEM text, and `LoadOrCreate` takes such a text, checks the
 * saved certificate against it and signs a new one if the check fails. OpenSSL's errors wait in a
 * queue: steps that must succeed turn them into an `IoError`, while steps that only probe clear
 * them.
 */
#include "localserver/wire/certificate.h"

#include "runtime/files.h"
#include "runtime/text.h"

#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <memory>

namespace LocalServer {

using namespace Engine;

namespace {

template <class T, auto release>
using Owned = std::unique_ptr<T, decltype([](T* object) { release(object); })>;
using Bio = Owned<BIO, BIO_free>;
using Key = Owned<EVP_PKEY, EVP_PKEY_free>;
using X509Certificate = Owned<X509, X509_free>;

// Reports the earliest error in OpenSSL's queue. Code that tolerates a failure must therefore
// clear the queue, or a later message would name the wrong cause.
void RequireSuccess(bool succeeded) {
    if (!succeeded)
        throw IoError(std::string("Cannot make a certificate: ") + ERR_error_string(ERR_get_error(), nullptr));
}

/// Returns the private key in this text, or null if there is none.
Key ParseKey(const std::string& pem) {
    // The BIO reads straight from `pem` without a copy, so the text must outlive it.
    const Bio source(BIO_new_mem_buf(pem.data(), static_cast<int>(pem.size())));
    Key key(PEM_read_bio_PrivateKey(source.get(), nullptr, nullptr, nullptr));
    ERR_clear_error();
    return key;
}

// A missing file leaves `source` null and so counts as unusable, like a damaged one.
// `X509_cmp_current_time` returns 0 for a date that it can't read, which fails both comparisons.
bool IsUsable(const std::filesystem::path& certificateFile, EVP_PKEY* key) {
    const Bio source(BIO_new_file(certificateFile.c_str(), "r"));
    const X509Certificate certificate(source ? PEM_read_bio_X509(source.get(), nullptr, nullptr, nullptr) : nullptr);
    const bool usable = certificate && X509_check_private_key(certificate.get(), key) == 1 &&
                        X509_cmp_current_time(X509_get0_notBefore(certificate.get())) < 0 &&
                        X509_cmp_current_time(X509_get0_notAfter(certificate.get())) > 0;
    ERR_clear_error();
    return usable;
}

void AddAlternativeNames(X509* certificate, std::vector<std::string> names) {
    for (std::string& name : names) {
        const bool isAddress = name.find_first_not_of("0123456789.") == std::string::npos;
        name.insert(0, isAddress ? "IP:" : "DNS:");
    }
    const Owned<X509_EXTENSION, X509_EXTENSION_free> extension(
        X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, Join(names, ",").c_str()));
    RequireSuccess(extension && X509_add_ext(certificate, extension.get(), -1));
}

X509Certificate SelfSign(EVP_PKEY* key, const std::vector<std::string>& names) {
    X509Certificate result(X509_new());
    X509* certificate = result.get();
    X509_NAME* subject = X509_get_subject_name(certificate);
    const auto* commonName = reinterpret_cast<const unsigned char*>("Pellory local server");
    RequireSuccess(X509_set_version(certificate, X509_VERSION_3) &&
                   ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1) &&
                   // The certificate is valid at any time, even if the system's clock is wrong. Clients may have a
                   // copy, which must not expire.
                   ASN1_TIME_set_string(X509_getm_notBefore(certificate), "19700101000000Z") &&
                   ASN1_TIME_set_string(X509_getm_notAfter(certificate), "99991231235959Z") &&
                   X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_ASC, commonName, -1, -1, 0) &&
                   X509_set_issuer_name(certificate, subject) && X509_set_pubkey(certificate, key));
    AddAlternativeNames(certificate, names);
    // Signing comes last because the signature covers all fields and extensions set before.
    RequireSuccess(X509_sign(certificate, key, EVP_sha256()));
    return result;
}

template <class Writer>
std::string ToPem(Writer write) {
    const Bio memory(BIO_new(BIO_s_mem()));
    RequireSuccess(write(memory.get()));
    char* text = nullptr;
    const long length = BIO_get_mem_data(memory.get(), &text);
    // The text belongs to the BIO and has no terminating zero, so it is copied by its length.
    return std::string(text, length);
}

} // namespace

std::string Certificate::KeepOrMakeKey(const std::string& previousKey) {
    if (ParseKey(previousKey))
        return previousKey;
    const Key key(EVP_EC_gen("P-256"));
    RequireSuccess(key != nullptr);
    return ToPem(
        [&](BIO* out) { return PEM_write_bio_PrivateKey(out, key.get(), nullptr, nullptr, 0, nullptr, nullptr); });
}

// `keyPem` must contain a private key, such as a result of `KeepOrMakeKey`.
Certificate Certificate::LoadOrCreate(const std::filesystem::path& folder, const std::string& keyPem,
                                      const std::vector<std::string>& names) {
    const Certificate result{folder / "certificate.pem", keyPem};
    const Key privateKey = ParseKey(keyPem);
    // The names aren't compared, so new `names` alone don't replace a usable certificate.
    if (!IsUsable(result.file, privateKey.get())) {
        const X509Certificate certificate = SelfSign(privateKey.get(), names);
        WriteFileAtomically(result.file, ToPem([&](BIO* out) { return PEM_write_bio_X509(out, certificate.get()); }));
    }
    return result;
}

} // namespace LocalServer
