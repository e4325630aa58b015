#include "game/backend/title/PfGameData.h"

#include "engine/core/Storage.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/services/BackendService.h"
#include "game/core/data/JsonRecord.h"
#include "game/defs/match/GlobalStrings.h"

#include <algorithm>

using engine::Preferences;

namespace
{

constexpr int MAX_NEWS = 25;

} // namespace

void PfGameData::GetTitleNews()
{
	s_Data.TitleNews.clear();
	if (Preferences::Has(GlobalStrings::LatestPublishedNewsId) && Preferences::Has(GlobalStrings::LocalNews) &&
	    Preferences::Number(GlobalStrings::LatestPublishedNewsId) == LatestPublishedNewsId)
	{
		try
		{
			s_Data.TitleNews =
			    JsonRecord::Parse<std::vector<TitleNewsItem>>(Preferences::Text(GlobalStrings::LocalNews));
			CheckViewedNews();
			return;
		}
		catch (const JsonError&)
		{
			// Load them again.
		}
	}
	GetServerTitleNews();
}

void PfGameData::GetServerTitleNews()
{
	BackendService::Current().GetTitleNews(
	    {MAX_NEWS},
	    [](const NewsResult& inResult) {
		    s_Data.TitleNews = inResult.News;
		    Preferences::SetNumber(GlobalStrings::LatestPublishedNewsId, LatestPublishedNewsId);
		    Preferences::SetText(GlobalStrings::LocalNews, JsonRecord::ToText(TitleNews));
		    CheckViewedNews();
	    },
	    PfBridge::PlayFabErrorCallback);
}

void PfGameData::CheckViewedNews()
{
	const std::string stored = Preferences::Text(GlobalStrings::CheckedNews);
	if (stored.empty())
	{
		return;
	}
	try
	{
		s_Data.AlreadyViewedNews = JsonRecord::Parse<std::vector<std::string>>(stored);
	}
	catch (const JsonError&)
	{
		s_Data.AlreadyViewedNews.clear();
	}
	std::erase_if(s_Data.AlreadyViewedNews, [](const std::string& inId) {
		return std::none_of(TitleNews.begin(), TitleNews.end(),
		                    [&inId](const TitleNewsItem& inNews) { return inNews.NewsId == inId; });
	});
	Preferences::SetText(GlobalStrings::CheckedNews, JsonRecord::ToText(AlreadyViewedNews));
}

void PfGameData::SetNewsAsViewed(const std::string& inNewsId)
{
	if (std::find(AlreadyViewedNews.begin(), AlreadyViewedNews.end(), inNewsId) == AlreadyViewedNews.end())
	{
		s_Data.AlreadyViewedNews.push_back(inNewsId);
	}
	Preferences::SetText(GlobalStrings::CheckedNews, JsonRecord::ToText(AlreadyViewedNews));
}
