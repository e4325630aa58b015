#include "apps/heist/ScriptedMenus.h"

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/frame/Frame.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/menus/shell/ProvisionalMenu.h"
#include "game/menus/startup/LoginManager.h"

using engine::Log;

namespace
{

template <class Screen>
auto Appears()
{
	return [] { return engine::FindComponent<Screen>() != nullptr; };
}

void LogAccount()
{
	const auto amountOf = [](const char* inCode) {
		const std::int64_t* amount = PfPlayerData::VirtualCurrency.Find(inCode);
		return std::to_string(amount != nullptr ? *amount : 0);
	};
	Log::Information("In the menu as " + PfPlayerData::AccountInfo.TitleInfo.DisplayName + " with " +
	                 std::to_string(PfPlayerData::VictoriesGlobalCounter) + " victories, " + amountOf("GO") +
	                 " gold, " + amountOf("CA") + " cash and " + std::to_string(PfPlayerData::TokensInventory.Size()) +
	                 " cards");
}

} // namespace

engine::Task GoThroughMenus(std::string inName, int inMatches)
{
	for (int match = 0; match <= inMatches; ++match)
	{
		engine::Until isAsked([] { return Appears<LoginManager>()() || Appears<ProvisionalMenu>()(); });
		co_await isAsked;
		if (auto* login = engine::FindComponent<LoginManager>())
		{
			co_await engine::Seconds(1.0);
			login->SetAcceptance(true);
			login->LoginAsGuest();
		}
		engine::Until isInMenu(Appears<ProvisionalMenu>());
		co_await isInMenu;
		const UserAccountInfo& account = PfPlayerData::AccountInfo;
		if (!inName.empty() && account.TitleInfo.DisplayName == account.PlayFabId)
		{
			PfPlayerData::UpdateUserName(inName);
		}
		co_await engine::Seconds(1.0);
		LogAccount();
		if (match < inMatches)
		{
			engine::FindComponent<ProvisionalMenu>()->StartNewMatch();
			engine::Until hasLeft([] { return !Appears<ProvisionalMenu>()(); });
			co_await hasLeft;
		}
	}
	engine::Application::Quit();
}
