#include "game/stats/feed/MessageForSpeech.h"

#include "engine/core/ComponentType.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/characters/voice/PlayerChatterManager.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/stats/feed/MessageManager.h"

namespace
{

const engine::Registration<MessageForSpeech> MESSAGE_FOR_SPEECH_REGISTRATION("MessageForSpeech");

constexpr int PROUD_STREAK = 3;
constexpr double SECONDS_BETWEEN_CHECKS = 0.5;

} // namespace

// --- Listening ---

void MessageForSpeech::HandleEnabled()
{
	ResetKillStreak();
	StartTask(Register());
}

engine::Task MessageForSpeech::Register()
{
	if (!NetworkingUtilities::IsMultiplayerRunning())
	{
		co_return;
	}
	while (!MessageManager::ListenForMessage(this, &MessageForSpeech::PersonalMessageReceived))
	{
		co_await engine::NextFrame();
	}
	while (GameManager::CurrentGameMode() == nullptr)
	{
		co_await engine::NextFrame();
	}
	Listen(GameManager::CurrentGameMode()->PropertyChanged, &MessageForSpeech::GameModePropertyChanged);
	StartTask(FollowPlayer());
}

void MessageForSpeech::HandleDisabled()
{
	ListenTo(nullptr);
}

engine::Task MessageForSpeech::FollowPlayer()
{
	while (true)
	{
		const PlayerGameData* player = PlayerGameData::CurrentClient();
		PlayerStatus* status = player != nullptr ? player->PlayerState() : nullptr;
		if (status != m_PlayerStatus.Get())
		{
			ListenTo(status);
		}
		co_await engine::Seconds(SECONDS_BETWEEN_CHECKS);
	}
}

void MessageForSpeech::ListenTo(PlayerStatus* inStatus)
{
	m_PlayerSubscriptions.End();
	m_PlayerStatus = inStatus;
	// The old character may have died in the last round; this one has not.
	m_IsDead = false;
	if (m_PlayerStatus)
	{
		m_PlayerSubscriptions.Add(m_PlayerStatus->OnDamageReceived, this, &MessageForSpeech::OnDamageReceived);
		m_PlayerSubscriptions.Add(m_PlayerStatus->OnReset, this, &MessageForSpeech::OnPlayerReset);
	}
}

// --- The streak ---

void MessageForSpeech::PersonalMessageReceived(const PersonalMessageHolder& inMessage)
{
	if (!inMessage.IsNameVictim)
	{
		ResetKillStreak();
		return;
	}
	if (const PlayerGameData* player = PlayerGameData::CurrentClient())
	{
		if (player->MultiplayerSide() == inMessage.Side)
		{
			// A teammate, or a suicide.
			ResetKillStreak();
			return;
		}
		++m_KillStreak;
	}
	const ChatterType down =
	    inMessage.Side == MultiplayerDefs::Side::SideRed ? ChatterType::HeisterDown : ChatterType::CopDown;
	if (PlayerChatterManager* chatter = PlayerChatterManager::Instance())
	{
		chatter->PlayOnSelf(m_KillStreak >= PROUD_STREAK ? ChatterType::KillStreak : down, false,
		                    PlayerDefs::PlayerCharacter::Unknown);
	}
}

void MessageForSpeech::OnDamageReceived(float, float, float inHealth, DestructionDefs::DamageType, const HitInfo*, bool)
{
	const bool isDead = inHealth <= 0.0f;
	if (isDead || m_IsDead)
	{
		ResetKillStreak();
	}
	m_IsDead = isDead;
}

void MessageForSpeech::GameModePropertyChanged(const std::string& inName)
{
	if (inName == "GameState")
	{
		ResetKillStreak();
	}
}
