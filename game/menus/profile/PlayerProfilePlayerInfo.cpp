/*
 * Shows the local player's portrait and name. Enabling the component sets both and then listens
 * for PlayerIconSaved, which reloads the portrait but not the name. Disabling it clears the
 * request holder that the portrait's loading uses.
 */
#include "game/menus/profile/PlayerProfilePlayerInfo.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/characters/UserInfoHolder.h"

namespace
{

const engine::Registration<PlayerProfilePlayerInfo> PLAYER_PROFILE_PLAYER_INFO("PlayerProfilePlayerInfo");

} // namespace

void PlayerProfilePlayerInfo::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Icon", &PlayerProfilePlayerInfo::m_Icon);
	outType.Field("m_PlayerName", &PlayerProfilePlayerInfo::m_PlayerName);
	outType.Field("m_Level", &PlayerProfilePlayerInfo::m_Level);
}

void PlayerProfilePlayerInfo::HandleEnabled()
{
	SetUpPlayer();
	Messenger<>::Listen(this, Messages::PlayerIconSaved, &PlayerProfilePlayerInfo::LoadIcon);
}

void PlayerProfilePlayerInfo::HandleDisabled()
{
	m_RequestHolder.CleanUpAndAssign(nullptr);
}

void PlayerProfilePlayerInfo::SetUpPlayer()
{
	LoadIcon();
	const std::string& name = PfPlayerData::AccountInfo.TitleInfo.DisplayName;
	// An account without a display name shows the user name instead.
	m_PlayerName->SetText(!name.empty() ? name : UserInfoHolder::UserName);
}

void PlayerProfilePlayerInfo::LoadIcon()
{
	// The loading task belongs to the AssetBundlesManager, not to this component. The shared
	// m_RequestHolder is what HandleDisabled clears.
	AssetBundlesManager::Instance().StartTask(SpriteLoader::LoadPlayerIconSprite(
	    m_Icon, m_RequestHolder, PfPlayerData::PlayerIconIndex, AssetBundlePriority::ImportantTextures));
}
