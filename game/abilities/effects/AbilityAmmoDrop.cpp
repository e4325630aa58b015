#include "game/abilities/effects/AbilityAmmoDrop.h"

#include "engine/core/Fields.h"
#include "engine/net/Network.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/HumanData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/net/schema/MessageEvents.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"

namespace
{

const engine::Registration<AbilityAmmoDrop> ABILITY_AMMO_DROP_REGISTRATION("AbilityAmmoDrop");
const engine::Registration<AbilityAmmoDrop3PV> ABILITY_AMMO_DROP_3PV_REGISTRATION("AbilityAmmoDrop3PV");

constexpr float PERCENT = 0.01f;
constexpr float AMOUNT_WITHOUT_BACKEND = 50.0f;

void FillUp(const PlayerGameData& inPlayer, float inAmount, bool inIsUser)
{
	WeaponSelector* weapons = inPlayer.WeaponSelector();
	const PlayerStatus* status = inPlayer.PlayerState();
	if (weapons == nullptr || status == nullptr || status->IsDeath())
	{
		return;
	}
	if (inIsUser)
	{
		weapons->FillExtraAmmoAndMagazineForPrimary(inAmount * PERCENT);
	}
	else
	{
		weapons->FillExtraAmmoForPrimary(inAmount * PERCENT);
	}
}

// Returns the same amount that the user's client and the server compute.
float AmountOf(const BasicBrain& inUser)
{
	const AbilityCustomData* ability = AbilityValues::Find(AbilityType::AmmoDrop);
	const engine::SceneObject* body = inUser.Memory().RootTransform.Get();
	const auto* user = body != nullptr ? body->GetComponent<HumanData>() : nullptr;
	if (ability == nullptr || user == nullptr)
	{
		return AMOUNT_WITHOUT_BACKEND;
	}
	constexpr auto ABILITY = static_cast<std::size_t>(ClassBuild::LevelIndices::Ability);
	AbilityValues values;
	values.Take(*ability, AbilityType::AmmoDrop, user->InventoryItemLevels()[ABILITY]);
	return values.m_Amount;
}

} // namespace

bool AbilityAmmoDrop::CanBeAbilityUsed() const
{
	return PlayerGameData() != nullptr && !PlayerGameData()->IsReloading() &&
	       AbilityUsableWithHandAnimation::CanBeAbilityUsed();
}

engine::Task AbilityAmmoDrop::GetMainAbilityTask(engine::Ref<engine::SceneObject>, int)
{
	if (NetworkingUtilities::IsServer())
	{
		FillAllClients(*PlayerGameData(), m_Amount);
	}
	else
	{
		FillUp(*PlayerGameData(), m_Amount, true);
	}
	co_return;
}

void AbilityAmmoDrop::FillAllClients(const HumanGameData& inUser, float inAmount)
{
	for (const ClientHolder* client : ClientManager::Clients())
	{
		const engine::SceneObject* body = client->m_PlayerSceneObject.Get();
		const auto* player = body != nullptr ? body->GetComponent<::PlayerGameData>() : nullptr;
		if (client->m_PlayerData == nullptr || client->m_PlayerData->ActualSide != inUser.MultiplayerSide() ||
		    player == nullptr || player->PlayerState() == nullptr || player->PlayerState()->IsDeath())
		{
			continue;
		}
		FillUp(*player, inAmount, player == &inUser);
		if (client->m_Connection)
		{
			const auto event = G_MessageExtraAmmoEvent::Create(client->m_Connection.Get());
			event->SetName(inUser.PlayerName());
			event->SetSpriteIndex(inUser.SpriteIndex());
			engine::Network::Send(event);
		}
	}
}

void AbilityAmmoDrop3PV::UseAbility(const AbilityUse& inUse)
{
	AbilityWithHandAnimation3PV::UseAbility(inUse);
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (player != nullptr && player->MultiplayerSide() == inUse.Source->Side)
	{
		FillUp(*player, AmountOf(*inUse.Source), false);
	}
}
