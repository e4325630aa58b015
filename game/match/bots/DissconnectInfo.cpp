#include "game/match/bots/DissconnectInfo.h"

#include "engine/core/SceneObject.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/policies/CharacterPolicies.h"
#include "game/match/policies/CreationPolicy.h"
#include "game/server/roster/ClientHolder.h"
#include "game/server/roster/PlayerDataHolder.h"

namespace
{

DissconnectInfo IdentityOf(const ClientHolder& inClient)
{
	DissconnectInfo info;
	info.PlayFabID = inClient.m_PlayFabID;
	info.PlayerName = inClient.m_PlayerName;
	info.PlayerDataHolder = inClient.m_PlayerData;
	info.PlayerIconID = inClient.m_PlayerIconID;
	return info;
}

bool CheckIsBulldozer(const engine::SceneObject& inBody)
{
	const auto* const data = inBody.GetComponent<PlayerGameData>();
	return data != nullptr && WeaponDefs::IsHeavyUnitsWeapon(data->CurrentWeapon());
}

} // namespace

bool DissconnectInfo::IsInLevel(const engine::Vector3& inPosition)
{
	constexpr float ABOVE_ALL_LEVELS = 500.0f;
	return inPosition.Y < ABOVE_ALL_LEVELS;
}

DissconnectInfo DissconnectInfo::GetDissconnectInfoFromPlayerData(const ClientHolder& inClient)
{
	DissconnectInfo info = IdentityOf(inClient);
	const engine::SceneObject& body = *inClient.m_PlayerSceneObject;
	info.TransformPosition = body.Position();
	info.TransformRotation = body.Rotation();
	info.IsBulldozer = CheckIsBulldozer(body);
	info.IsFromPlayer = IsInLevel(info.TransformPosition);
	if (const auto* status = body.GetComponent<PlayerStatus>())
	{
		info.ActualHp = status->ActualHP();
		info.ActualSp = status->ActualSP();
		info.MaximumHp = status->MaximumHP();
		info.MaximumSp = status->MaximumSP();
		info.IsDeath = status->IsDeath();
	}
	return info;
}

DissconnectInfo DissconnectInfo::GetDissconnectInfoFromNewData(ClientHolder& inClient)
{
	const ::PlayerDataHolder own = *inClient.m_PlayerData;
	CharacterSelectionPolicy::AssignCharactersToPlayer(own.ActualSide, 0, &inClient);
	CreationPolicy::GetCharacter(inClient);
	CreationPolicy::PrepareWeapons(*inClient.m_PlayerData);
	DissconnectInfo info = IdentityOf(inClient);
	// Until the player has selected a character, the build is that of the previous round, on the other side.
	const bool isOfPolice = own.ActualBuildIndex >= GameModeBase::NumberOfLoadouts;
	if (isOfPolice == (own.ActualSide == MultiplayerDefs::Side::SideBlue))
	{
		inClient.m_PlayerData = std::make_shared<::PlayerDataHolder>(own);
	}
	return info;
}
