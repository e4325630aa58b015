#include "game/abilities/effects/AbilityJammer.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/MessageEvents.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"

namespace
{

const engine::Registration<AbilityJammer> ABILITY_JAMMER_REGISTRATION("AbilityJammer");
const engine::Registration<AbilityJammer3PV> ABILITY_JAMMER_3PV_REGISTRATION("AbilityJammer3PV");

// Notifies the jammed player.
void NotifyJammedPlayer(engine::Connection& inClient, const HumanGameData& inUser, float inDuration)
{
	const auto event = G_MessageJammerEvent::Create(&inClient);
	event->SetName(inUser.PlayerName());
	event->SetSpriteIndex(inUser.SpriteIndex());
	event->SetDuration(inDuration);
	engine::Network::Send(event);
}

// Notifies all clients that this player or bot is jammed.
void NotifyClientsOfJam(engine::NetEntity* inJammed, float inDuration)
{
	const auto event = Player_JammerEvent::Create(engine::EventTargets::AllClients);
	event->SetTarget(inJammed);
	event->SetDuration(inDuration);
	engine::Network::Send(event);
}

} // namespace

engine::Task AbilityJammer::GetMainAbilityTask(engine::Ref<engine::SceneObject>, int)
{
	if (NetworkingUtilities::IsServer())
	{
		JammAllEnemyClients(*PlayerGameData(), m_Duration);
	}
	co_return;
}

void AbilityJammer::JammAllEnemyClients(const HumanGameData& inUser, float inDuration)
{
	for (const ClientHolder* client : ClientManager::Clients())
	{
		if (client->m_PlayerData != nullptr && client->m_PlayerData->ActualSide != inUser.MultiplayerSide() &&
		    client->m_Connection)
		{
			NotifyJammedPlayer(*client->m_Connection, inUser, inDuration);
			NotifyClientsOfJam(client->m_Player.Get(), inDuration);
		}
	}
	const GameModeAIManager* bots = GameModeAIManager::Instance();
	for (const BotHolder* bot : bots != nullptr ? bots->GetAllAIs() : std::vector<BotHolder*>())
	{
		if (bot->m_Side == inUser.MultiplayerSide())
		{
			continue;
		}
		engine::NetEntity* entity =
		    NetworkingEventSupport::GetNetEntityFromTransform(bot->m_AICharacterSceneObject.Get());
		if (entity == nullptr)
		{
			engine::Log::Error("Jammed bot has no network entity: " + bot->m_Name);
			continue;
		}
		NotifyClientsOfJam(entity, inDuration);
	}
	if (GameModeBase* mode = GameManager::CurrentGameMode())
	{
		mode->SetIsSideJammed(MultiplayerDefs::GetOppositeSide(inUser.MultiplayerSide()), inDuration);
	}
}

// --- Third-person effects ---

void AbilityJammer3PV::Describe(engine::TypeDescription& outType)
{
	AbilityWithHandAnimation3PV::Describe(outType);
	outType.Field("m_BeepAudioSource", &AbilityJammer3PV::m_BeepAudioSource);
}

void AbilityJammer3PV::UseAbility(const AbilityUse& inUse)
{
	AbilityWithHandAnimation3PV::UseAbility(inUse);
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (player != nullptr && m_BeepAudioSource && player->MultiplayerSide() != inUse.Source->Side)
	{
		StartTask(Beep(inUse.Duration));
	}
}

engine::Task AbilityJammer3PV::Beep(float inDuration)
{
	const double end = engine::Time::Now() + inDuration;
	m_BeepAudioSource->Play();
	// The end of the round ends the jam, too.
	while (engine::Time::Now() < end && GameModeBase::AllowsShooting())
	{
		co_await engine::NextFrame();
	}
	m_BeepAudioSource->Stop();
}
