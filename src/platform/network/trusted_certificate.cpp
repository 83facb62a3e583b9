/*
 * Uses OpenSSL to turn the first PEM certificate in a text into newly written PEM text and the DER
 * form of its public key.
 */
#include "platform/network/trusted_certificate.h"

#include <openssl/err.h>
#include <openssl/pem.h>

#include <memory>

namespace Engine {
namespace {

template <class T, auto release>
using Owned = std::unique_ptr<T, decltype([](T* object) { release(object); })>;
using Bio = Owned<BIO, BIO_free>;

template <class Writer>
std::string WriteToText(Writer write) {
    const Bio memory(BIO_new(BIO_s_mem()));
    write(memory.get());
    char* text = nullptr;
    // The bytes belong to the BIO and have no terminating null, so they are copied with their
    // length before `memory` is freed.
    const long length = BIO_get_mem_data(memory.get(), &text);
    return std::string(text, length);
}

} // namespace

TrustedCertificate TrustedCertificate::Read(const std::string& text) {
    const Bio source(BIO_new_mem_buf(text.data(), static_cast<int>(text.size())));
    // An empty password. Without it, OpenSSL would ask for a password on the terminal if the text is encrypted.
    char noPassword[] = "";
    const Owned<X509, X509_free> certificate(PEM_read_bio_X509(source.get(), nullptr, nullptr, noPassword));
    // A failed read leaves entries in this thread's OpenSSL error queue, where a later TLS call
    // could take them for its own.
    ERR_clear_error();
    if (!certificate)
        return {};
    return {.pem = WriteToText([&](BIO* out) { PEM_write_bio_X509(out, certificate.get()); }),
            .publicKey =
                WriteToText([&](BIO* out) { i2d_X509_PUBKEY_bio(out, X509_get_X509_PUBKEY(certificate.get())); })};
}

} // namespace Engine
