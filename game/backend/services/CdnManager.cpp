/*
 * Replaces built-in texts with those whose id the title data names. Texts kept in the preferences
 * under the same id are applied at once. Otherwise the backend is asked for a download URL and the
 * file is fetched from there. The file and its id are stored only after TextBase has accepted the
 * file, so a bad one is never taken from the preferences later.
 */
#include "game/backend/services/CdnManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Storage.h"
#include "engine/web/WebRequest.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/GlobalStrings.h"

using engine::Log;
using engine::Preferences;
using TextLocalization::TextBase;

namespace
{

const engine::Registration<CdnManager> CDN_MANAGER("CdnManager");

} // namespace

void CdnManager::Describe(engine::TypeDescription& outType)
{
	// The texts apply only to the language in which they were set.
	outType.Operation("OnLocalize", &CdnManager::HandleStarted);
}

void CdnManager::HandleStarted()
{
	const std::string& key = PfGameData::CdnLocalizationTextId;
	if (key.empty())
	{
		return;
	}
	const bool isKept = Preferences::Text(GlobalStrings::CdnLocTextIdKey) == key;
	// The kept texts are tried only if their id matches. If TextBase refuses them, they are
	// downloaded again despite the match.
	if (!isKept || !TextBase::Instance().SetCdnText(Preferences::Text(GlobalStrings::CdnCachedContentKey)))
	{
		DownloadTextFromCdn(key);
	}
}

void CdnManager::DownloadTextFromCdn(const std::string& inKey)
{
	BackendService::Current().GetContentDownloadUrl(
	    {.Key = inKey, .ThruCDN = true},
	    [self = engine::Ref(this), inKey](const ContentUrlResult& inResult) {
		    if (inResult.URL.empty())
		    {
			    Log::Warning("CDN Fail: Result or URL is empty");
		    }
		    else if (self)
		    {
			    // The response comes later, when the component may be gone; hence the check of
			    // self.
			    self->StartTask(self->GetFileFromUrl(inResult.URL, inKey));
		    }
	    },
	    PfBridge::PlayFabErrorCallback);
}

// Takes its strings by value: the task goes on after the callback that started it has returned,
// when references to the result would dangle.
engine::Task CdnManager::GetFileFromUrl(std::string inPreauthorizedUrl, std::string inKey)
{
	constexpr int FINE = 200;
	engine::WebRequest request(inPreauthorizedUrl);
	co_await request;
	if (!request.Answer().Error.empty() || request.Answer().Status != FINE)
	{
		Log::Warning("The texts could not be downloaded: " + request.Answer().Error + ", status " +
		             std::to_string(request.Answer().Status));
		co_return;
	}
	if (TextBase::Instance().SetCdnText(request.Answer().Text))
	{
		Preferences::SetText(GlobalStrings::CdnLocTextIdKey, inKey);
		Preferences::SetText(GlobalStrings::CdnCachedContentKey, request.Answer().Text);
	}
}
