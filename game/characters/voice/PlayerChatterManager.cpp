/*
 * Decides whether a voice line of a player is heard here and whether the others are told about it.
 * PlayOnSelf serves the local player and holds back remarks while they cry out or are dead,
 * whereas Play serves a given body without such checks. Both can pass the line on through
 * SendMessageToOthers, and OnEvent plays what arrives as a third-person voice. m_LastCry bridges
 * the time between the request for a cry and its first sound.
 */
#include "game/characters/voice/PlayerChatterManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/characters/voice/PlayerChatter.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/net/schema/MessageEvents.h"

using PlayerDefs::PlayerCharacter;
using AudioGroup = AudioMixerController::AudioGroup;

namespace
{
const engine::Registration<PlayerChatterManager> PLAYER_CHATTER_MANAGER_REGISTRATION("PlayerChatterManager");

// Until its clip has been loaded, a cry isn't found among the playing lines.
constexpr double SECONDS_TO_BEGIN = 0.5;

// Comments on the match, as opposed to the character's own situation.
bool IsMatchAnnouncement(ChatterType inType)
{
	switch (inType)
	{
	case ChatterType::StartGame:
	case ChatterType::Respawn:
	case ChatterType::OneMinLeft:
	case ChatterType::ExtraTime:
	case ChatterType::WinMatch:
	case ChatterType::LooseMatch:
	case ChatterType::WinRound:
	case ChatterType::LooseRound:
	case ChatterType::CharacterSelection:
		return true;
	default:
		return false;
	}
}

} // namespace

void PlayerChatterManager::HandleCreated()
{
	s_Instance = *this;
}

void PlayerChatterManager::PlayOnSelf(ChatterType inType, bool inSendToOthers, PlayerCharacter inCharacter)
{
	if (NetworkingUtilities::IsServer())
	{
		engine::Log::Error("Calling PlayOnSelf() on the server!!! " + std::string(engine::EnumName(inType)));
		return;
	}
	const PlayerData* player = PlayerData::CurrentClient();
	// Resolved before sending, so that the others receive the actual character. Without a local
	// player it stays Unknown, and PlayerChatter falls back to Marlow.
	if (player != nullptr && inCharacter == PlayerCharacter::Unknown)
	{
		inCharacter = player->CurrentCharacter();
	}
	engine::SceneObject* const body = player != nullptr ? &player->Holder() : nullptr;
	// Otherwise each further hit or remark would interrupt a cry, and dead players would comment on the kills of their
	// sentry guns.
	const bool canRemark = body == nullptr || (!IsCrying(*body) && !PlayerGameData::IsCurrentClientDead());
	// A dead player still hears that the match is won, but makes no remark about a kill.
	if (canRemark || IsMatchAnnouncement(inType))
	{
		// A cry that was held back doesn't get here, so further hits can't prolong the silence.
		m_LastCry = inType == ChatterType::AlmostDead ? engine::Time::Now() : m_LastCry;
		PlayerChatter::Play(inType, inCharacter, body, AudioGroup::SpeechFPV);
	}
	// Doesn't depend on the check above: the others can receive a line that was held back here.
	if (inSendToOthers)
	{
		SendMessageToOthers(inType, inCharacter, body);
	}
}

bool PlayerChatterManager::IsCrying(const engine::SceneObject& inPlayer) const
{
	const std::string line = PlayerChatter::PresentLine(inPlayer);
	// After a cry at 12.0 seconds, the time alone decides until 12.5. From then on the line that
	// is playing does.
	return (m_LastCry >= 0.0 && engine::Time::Now() < m_LastCry + SECONDS_TO_BEGIN) ||
	       PlayerChatter::IsLineOf(ChatterType::AlmostDead, line) || PlayerChatter::IsLineOf(ChatterType::Death, line);
}

void PlayerChatterManager::Play(ChatterType inType, PlayerCharacter inCharacter, engine::SceneObject& inPlayer,
                                bool inSendToOthers)
{
	m_LastCry = inType == ChatterType::Death ? engine::Time::Now() : m_LastCry;
	PlayerChatter::Play(inType, inCharacter, &inPlayer, AudioGroup::SpeechFPV);
	if (inSendToOthers && NetworkingUtilities::IsServer())
	{
		SendMessageToOthers(inType, inCharacter, &inPlayer);
	}
}

void PlayerChatterManager::SendMessageToOthers(ChatterType inType, PlayerCharacter inCharacter,
                                               const engine::SceneObject* inTarget)
{
	engine::NetEntity* const entity = NetworkingEventSupport::GetNetEntityFromTransform(inTarget);
	// Covers a missing body as well as one without a link. Receivers need the entity to place the
	// voice.
	if (entity == nullptr)
	{
		return;
	}
	const auto event = G_PlayerChatterEvent::Create(engine::EventTargets::Others, engine::Reliability::Unreliable);
	// Both enumerations travel as numbers, so sender and receiver must agree on the values of
	// their members.
	event->SetSppechID(static_cast<int>(inType));
	event->SetCharacterID(static_cast<int>(inCharacter));
	event->SetSource(entity);
	engine::Network::Send(event);
}

engine::SceneObject* PlayerChatterManager::GetTarget(const engine::NetEntity* inEntity)
{
	return NetworkingEventSupport::GetSceneObjectFromNetEntity(inEntity);
}

void PlayerChatterManager::OnEvent(G_PlayerChatterEvent& inEvent)
{
	// The body may not exist on this machine, in which case the line is dropped.
	if (engine::SceneObject* body = GetTarget(inEvent.Source().Get()))
	{
		// Goes straight to PlayerChatter, so a received line neither changes m_LastCry nor is sent
		// on. Numbers that the table doesn't contain yield no line.
		PlayerChatter::Play(static_cast<ChatterType>(inEvent.SppechID()),
		                    static_cast<PlayerCharacter>(inEvent.CharacterID()), body, AudioGroup::Speech3PV);
	}
}
