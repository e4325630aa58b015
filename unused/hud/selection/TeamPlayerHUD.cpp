/*
 * Fills one team member's card and keeps it in step with the player it belongs to. SetTeamPlayer
 * sets texts, levels and ready marks at once, then starts the portrait and the item icons as
 * separate tasks. The card's root is made visible only after the item icons have loaded, and only
 * if the card still has the same player. Reset takes the ready marks away again.
 */
#include "unused/hud/selection/TeamPlayerHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/hud/selection/BuildStats.h"

using SpriteLoader::ItemType;

namespace
{
const engine::Registration<TeamPlayerHUD> TEAM_PLAYER_HUD_REGISTRATION("TeamPlayerHUD");
} // namespace

void TeamPlayerHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Root", &TeamPlayerHUD::m_Root);
	outType.Field("m_ReadyBackground", &TeamPlayerHUD::m_ReadyBackground);
	outType.Field("m_ReadyFrame", &TeamPlayerHUD::m_ReadyFrame);
	outType.Field("m_ReadyCop", &TeamPlayerHUD::m_ReadyCop);
	outType.Field("m_ReadyHeister", &TeamPlayerHUD::m_ReadyHeister);
	outType.Field("m_UserPortrait", &TeamPlayerHUD::m_UserPortrait);
	outType.Field("m_PrimaryImage", &TeamPlayerHUD::m_PrimaryImage);
	outType.Field("m_MaskImage", &TeamPlayerHUD::m_MaskImage);
	outType.Field("m_SecondaryImage", &TeamPlayerHUD::m_SecondaryImage);
	outType.Field("m_ArmorImage", &TeamPlayerHUD::m_ArmorImage);
	outType.Field("m_ThrowableImage", &TeamPlayerHUD::m_ThrowableImage);
	outType.Field("m_AbilitImage", &TeamPlayerHUD::m_AbilitImage);
	outType.Field("m_NameText", &TeamPlayerHUD::m_NameText);
	outType.Field("m_CharacterText", &TeamPlayerHUD::m_CharacterText);
	outType.Field("m_HealthText", &TeamPlayerHUD::m_HealthText);
	outType.Field("m_ArmorText", &TeamPlayerHUD::m_ArmorText);
	outType.Field("m_RPMText", &TeamPlayerHUD::m_RPMText);
	outType.Field("m_PrimaryLevel", &TeamPlayerHUD::m_PrimaryLevel);
	outType.Field("m_SecondaryLevel", &TeamPlayerHUD::m_SecondaryLevel);
	outType.Field("m_ArmorLevel", &TeamPlayerHUD::m_ArmorLevel);
	outType.Field("m_ThrowableLevel", &TeamPlayerHUD::m_ThrowableLevel);
	outType.Field("m_AbilitLevel", &TeamPlayerHUD::m_AbilitLevel);
}

void TeamPlayerHUD::HandleDestroyed()
{
	// Covers the portrait as well, since its holder is in the same vector as those of the items.
	BuildStats::Release(m_RequestHolders);
}

void TeamPlayerHUD::Reset()
{
	// The base class resets its own part of the card first; the loop below handles the marks that
	// only this card has.
	TeamPlayerCard::Reset();
	for (const auto& mark : {m_ReadyBackground, m_ReadyFrame, m_ReadyCop, m_ReadyHeister})
	{
		SetSeen(mark, false);
	}
}

void TeamPlayerHUD::HandleReady(bool inIsReady, bool inIsPolice)
{
	// Not being ready changes nothing here, so marks that are already shown stay until Reset hides
	// them.
	if (inIsReady)
	{
		SetSeen(m_ReadyBackground, true);
		SetSeen(m_ReadyFrame, true);
		// Exactly one of the two side marks is shown, next to the common background and frame.
		SetSeen(m_ReadyCop, inIsPolice);
		SetSeen(m_ReadyHeister, !inIsPolice);
	}
}

void TeamPlayerHUD::SetTeamPlayer(const std::string& inPlayFabID, const std::string& inName, int inPlayerIconId,
                                  bool inIsReady, const ClassBuild& inBuild)
{
	// Comes before LoadImages is started, because that task remembers PlayFabID() to recognise its
	// player later.
	Take(inPlayFabID);
	BuildStats::SetText(m_CharacterText, BuildStats::CharacterCaption(inBuild));
	BuildStats::SetName(m_NameText, inName, inBuild);
	BuildStats::SetStats(inBuild, m_HealthText, m_ArmorText, m_RPMText);
	HandleReady(inIsReady, BuildStats::IsPolice(inBuild));
	BuildStats::SetLevels(inBuild, m_PrimaryLevel, m_SecondaryLevel, m_ArmorLevel, m_ThrowableLevel, m_AbilitLevel);
	// The portrait uses the last holder, index 6, as the item icons take 0 to 5. Sharing one would
	// mix two requests in the same holder.
	StartTask(SpriteLoader::LoadPlayerIcon(m_UserPortrait, m_RequestHolders.back(), inPlayerIconId));
	StartTask(LoadImages(inBuild));
}

engine::Task TeamPlayerHUD::LoadImages(ClassBuild inBuild)
{
	// A copy of the ID from before the wait. If the card goes from player A to player B while A's
	// icons load, A's task finds a different ID and leaves the root alone; B's own task shows it.
	const std::string player = PlayFabID();
	const BuildStats::Names names = BuildStats::NamesOf(inBuild);
	std::vector<BuildStats::Icon> icons{
	    {m_PrimaryImage, m_RequestHolders[0], ItemType::PrimaryWeapon, names.Primary},
	    {m_MaskImage, m_RequestHolders[1], ItemType::Mask, names.Mask},
	    {m_SecondaryImage, m_RequestHolders[2], ItemType::SecondaryWeapon, names.Secondary},
	    {m_ArmorImage, m_RequestHolders[3], ItemType::Armor, names.Armor},
	    {m_ThrowableImage, m_RequestHolders[4], ItemType::Throwable, names.Throwable},
	    {m_AbilitImage, m_RequestHolders[5], ItemType::Ability, names.Ability}};
	// The root isn't touched until this wait is over, so the card doesn't appear with half of its
	// icons.
	co_await BuildStats::LoadIcons(std::move(icons));
	if (PlayFabID() == player)
	{
		SetSeen(m_Root, true);
	}
}
