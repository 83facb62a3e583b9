#include "platform/device/apple_sign_in.h"

#include "platform/device/persistent_identifier.h"
#include "runtime/console.h"

namespace Engine {
namespace {

Ref<AppleIdCredential> Credential(std::optional<AppleIdCredential::PersonName> fullName) {
    const Ref<AppleIdCredential> credential = New<AppleIdCredential>();
    credential->identityToken = PersistentIdentifier("apple_identity", /*digitCount=*/32);
    credential->fullName = std::move(fullName);
    return credential;
}

} // namespace

void AppleSignIn::QuickLogin(Success success, Failure failure) {
    if (isAuthorised)
        answers.emplace_back([success] { success(Credential(std::nullopt)); });
    else
        answers.emplace_back([failure] { failure("Nobody has signed in yet."); });
}

void AppleSignIn::Login(Success success, Failure failure) {
    isAuthorised = !refusal;
    if (isAuthorised)
        answers.emplace_back([success] { success(Credential({{"Local", "Player"}})); });
    else
        answers.emplace_back([failure, reason = *refusal] { failure(reason); });
}

void AppleSignIn::DispatchAnswers() {
    for (const std::function<void()>& answer : std::exchange(answers, {}))
        RunAndLogErrors(/*context=*/nullptr, answer);
}

} // namespace Engine
