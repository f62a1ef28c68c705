/*
 * Plays the course of a store review from prepared answers. Init and Review cancel the shared
 * token and then start a task with it, so a Review also ends an Init that still waits. Request
 * copies the answer into the store a frame later; Launch uses it up, then logs the review or opens
 * the store page.
 */
#include "base/core/services/app_store.h"

#include "engine/core/log.h"
#include "engine/core/task.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"

namespace Parlex::AppStore {

REGISTER_TYPE(AppStoreSettings, "Parlex.AppStore.AppStoreSettings", Asset);

namespace {

struct Store {
  ReviewAnswers answers;
  bool hasInformation = false;  // good for one review
  CancelToken token;
};
RunStatic<Store> s_store;

Task<> Request(CancelToken token) {
  co_await WaitNextFrame(token);
  s_store->hasInformation = s_store->answers.hasInformation;
}

Task<> Launch(CancelToken token) {
  // Information from an earlier Init saves one wait; without it Launch waits in Request first.
  if (!s_store->hasInformation) co_await Request(token);
  if (!s_store->hasInformation) {
    AppStore::OpenStore();
    co_return;
  }
  co_await WaitNextFrame(token);
  // Used up before the outcome is known, so the next Review has to fetch again even if nothing
  // could be shown.
  s_store->hasInformation = false;
  if (s_store->answers.canShow)
    Log::Info("[AppStore] the review is shown");
  else
    AppStore::OpenStore();
}

}  // namespace

void AppStoreSettings::Describe(Fields& fields) {
  fields("_address", _address);
  fields("_applicationId", _applicationId);
}

std::string AppStoreSettings::Address() const {
  std::string address = _address;
  // Replaces the first mark only, 3 being its length: "app?id={0}" with "keyfield" gives
  // "app?id=keyfield". An address without the mark stays as it is.
  if (size_t place = address.find("{0}"); place != std::string::npos)
    address.replace(place, 3, _applicationId);
  return address;
}

void AppStore::Init() {
  s_store->token.Cancel();
  Request(s_store->token);
}

void AppStore::Review() {
  s_store->token.Cancel();
  Launch(s_store->token);
}

void AppStore::OpenStore() {
  Shared<AppStoreSettings> settings = AppStoreSettings::Instance();
  // Missing settings and an empty address both end in the log line below.
  std::string address = settings ? settings->Address() : "";
  if (address.empty())
    Log::Info("[AppStore] no store page is set");
  else
    Application::OpenAddress(address);
}

ReviewAnswers& AppStore::Answers() { return s_store->answers; }

}  // namespace Parlex::AppStore
