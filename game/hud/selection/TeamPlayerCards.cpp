#include "game/hud/selection/TeamPlayerCards.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/defs/match/ColorDefs.h"
#include "game/hud/selection/BuildStats.h"
#include "game/hud/selection/PreviewInfoHUD.h"
#include "game/hud/status/HUDTexts.h"
#include "game/menus/loadouts/turntable/MenuModels.h"

using SpriteLoader::ItemType;

namespace
{

const engine::Registration<TeamPlayerCharacterHUD> TEAM_PLAYER_CHARACTER_HUD_REGISTRATION("TeamPlayerCharacterHUD");
const engine::Registration<TeamPlayerInfoHUD> TEAM_PLAYER_INFO_HUD_REGISTRATION("TeamPlayerInfoHUD");

} // namespace

void TeamPlayerCard::Reset()
{
	m_IsEmpty = true;
	m_PlayFabID.clear();
	SetSeen(m_Root, false);
}

void TeamPlayerCard::SetSeen(const engine::Ref<engine::SceneObject>& outObject, bool inIsSeen)
{
	if (outObject)
	{
		outObject->SetActive(inIsSeen);
	}
}

void TeamPlayerCard::Take(const std::string& inPlayFabID)
{
	m_IsEmpty = false;
	m_PlayFabID = inPlayFabID;
}

// --- Small card ---

void TeamPlayerCharacterHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Root", &TeamPlayerCharacterHUD::m_Root);
	outType.Field("m_CharacterImage", &TeamPlayerCharacterHUD::m_CharacterImage);
	outType.Field("m_FrameImage", &TeamPlayerCharacterHUD::m_FrameImage);
}

void TeamPlayerCharacterHUD::SetTeamPlayer(const std::string& inPlayFabID, const std::string&, int, bool inIsReady,
                                           const ClassBuild& inBuild)
{
	Take(inPlayFabID);
	m_FrameImage->SetColor(BuildStats::SideColor(inBuild));
	HandleReady(inIsReady);
	// Otherwise the image of the last choice could finish loading last, and replace the current one.
	m_ImageTask.Stop();
	m_ImageTask = StartTask(LoadImages(inBuild));
}

void TeamPlayerCharacterHUD::HandleReady(bool inIsReady)
{
	if (inIsReady)
	{
		m_FrameImage->SetColor(ColorDefs::SafeGold);
	}
}

engine::Task TeamPlayerCharacterHUD::LoadImages(ClassBuild inBuild)
{
	const std::string player = PlayFabID();
	BuildStats::Icon icon{m_CharacterImage, m_RequestHolder, ItemType::Character,
	                      "loadouts_" + BuildStats::NamesOf(inBuild).Character};
	co_await BuildStats::LoadIcon(std::move(icon));
	// The player may have left meanwhile.
	if (PlayFabID() == player)
	{
		SetSeen(m_Root, true);
	}
}

// --- Large card ---

TeamPlayerInfoHUD::TeamPlayerInfoHUD() : m_PreviewInfoHUD(std::make_shared<PreviewInfoHUD>(false)), m_RequestHolders(4)
{
}

void TeamPlayerInfoHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Root", &TeamPlayerInfoHUD::m_Root);
	outType.Field("m_LoadingIcon", &TeamPlayerInfoHUD::m_LoadingIcon);
	outType.Field("m_UserPortrait", &TeamPlayerInfoHUD::m_UserPortrait);
	outType.Field("m_PrimaryImage", &TeamPlayerInfoHUD::m_PrimaryImage);
	outType.Field("m_AbilityImage", &TeamPlayerInfoHUD::m_AbilityImage);
	outType.Field("m_PassiveAbilitImage", &TeamPlayerInfoHUD::m_PassiveAbilitImage);
	outType.Field("m_NameText", &TeamPlayerInfoHUD::m_NameText);
	outType.Field("m_CharacterText", &TeamPlayerInfoHUD::m_CharacterText);
	outType.Field("m_TotalPowerText", &TeamPlayerInfoHUD::m_TotalPowerText);
	outType.Field("m_HealthText", &TeamPlayerInfoHUD::m_HealthText);
	outType.Field("m_ArmorText", &TeamPlayerInfoHUD::m_ArmorText);
	outType.Field("m_RPMText", &TeamPlayerInfoHUD::m_RPMText);
	outType.Field("m_CharactersRoot", &TeamPlayerInfoHUD::m_CharactersRoot);
}

void TeamPlayerInfoHUD::HandleDestroyed()
{
	BuildStats::Release(m_RequestHolders);
}

void TeamPlayerInfoHUD::Reset()
{
	TeamPlayerCard::Reset();
	SetSeen(m_LoadingIcon, true);
	m_PreviewInfoHUD->CharacterType = PlayerDefs::PlayerCharacter::Unknown;
	// Removes the character of a player who has left.
	++m_PreviewInfoHUD->TaskID;
	if (m_PreviewInfoHUD->Character)
	{
		m_PreviewInfoHUD->Character->Destroy();
	}
}

void TeamPlayerInfoHUD::HandleReady(bool inIsReady)
{
	SetSeen(m_Root, inIsReady);
	SetSeen(m_LoadingIcon, !inIsReady);
}

void TeamPlayerInfoHUD::SetTeamPlayer(const std::string& inPlayFabID, const std::string& inName, int inPlayerIconId,
                                      bool inIsReady, const ClassBuild& inBuild)
{
	Take(inPlayFabID);
	BuildStats::SetText(m_CharacterText, BuildStats::CharacterCaption(inBuild));
	BuildStats::SetName(m_NameText, inName, inBuild);
	BuildStats::SetText(
	    m_TotalPowerText,
	    HUDTexts::Fill("HUD_TOTAL_POWER", std::to_string(PfPlayerData::GetTotalPowerFromBuild(inBuild))));
	BuildStats::SetStats(inBuild, m_HealthText, m_ArmorText, m_RPMText);
	HandleReady(inIsReady);
	StartTask(SpriteLoader::LoadPlayerIcon(m_UserPortrait, m_RequestHolders.back(), inPlayerIconId));
	StartTask(LoadImages(inBuild));
	if (inIsReady && inBuild.PlayerCharacter != m_PreviewInfoHUD->CharacterType)
	{
		ShowCharacter(inBuild);
	}
	else if (MenuModels* models = MenuModels::Instance(); models != nullptr && m_PreviewInfoHUD->IsPlayer)
	{
		models->SetIsPlayerLoaded(true); // the character is already there
	}
}

void TeamPlayerInfoHUD::SetIsPlayer()
{
	m_PreviewInfoHUD->IsPlayer = true;
}

void TeamPlayerInfoHUD::ShowCharacter(const ClassBuild& inBuild)
{
	// Runs on the loader, because the card may be hidden before its turn comes, and must be complete when it is shown
	// again.
	if (MenuModels* models = MenuModels::Instance())
	{
		m_PreviewInfoHUD->CharacterType = inBuild.PlayerCharacter;
		++m_PreviewInfoHUD->TaskID;
		models->StartTask(PreviewInfoHUD::LoadCharacter(inBuild, m_CharactersRoot, m_PreviewInfoHUD, false,
		                                                SpriteLoader::SideFilter::Enforcer, m_PreviewInfoHUD->TaskID));
	}
}

engine::Task TeamPlayerInfoHUD::LoadImages(ClassBuild inBuild)
{
	const BuildStats::Names names = BuildStats::NamesOf(inBuild);
	// As above: an image of the last choice could finish loading last.
	for (engine::TaskHandle& loading : m_ImageTasks)
	{
		loading.Stop();
	}
	m_ImageTasks = {
	    StartTask(BuildStats::LoadIcon({m_PrimaryImage, m_RequestHolders[0], ItemType::PrimaryWeapon, names.Primary})),
	    StartTask(BuildStats::LoadIcon({m_AbilityImage, m_RequestHolders[1], ItemType::Ability, names.Ability})),
	    StartTask(SpriteLoader::LoadPassiveSkill(m_PassiveAbilitImage, names.PassiveSkill, m_RequestHolders[2]))};
	co_return;
}
