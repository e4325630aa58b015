/*
 * Runs a player's regeneration, hurt sounds and input lock. Enabling starts a loop that tops up
 * health, stamina and power every half second; disabling ends it by changing the id that the loop
 * compares. Health changes go through SetHPDoDamage, so healing reaches the damage listeners as a
 * negative amount, Scream among them. Death locks the input on the player's own client, and
 * Restart or destruction releases it.
 */
#include "game/characters/health/PlayerStatus.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/voice/SpeechManager.h"
#include "game/core/scene/Extensions.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/match/GameMode.h"
#include "game/fx/audio/ReloadAudio.h"
#include "game/input/actions/InputManager.h"

#include <algorithm>
#include <iterator>

namespace
{

const engine::Registration<PlayerStatus> PLAYER_STATUS_REGISTRATION("PlayerStatus");

constexpr float REGENERATION_SECONDS = 0.5f;

constexpr const char* HURT_SOUNDS[] = {"Cached/PlayerHurt1", "Cached/PlayerHurt2", "Cached/PlayerHurt3"};
constexpr float MIN_PAIN = 4.0f;
constexpr double SECONDS_BETWEEN_SCREAMS = 1.5;

// Returns the amount regenerated in inSeconds, at most what is missing.
float Regained(float inValue, float inMaximum, float inBase, float inRate, float inSeconds)
{
	// The rate is a fraction of the base per second: base 100 and rate 0.05 give 2.5 points in
	// half a second. The default stamina rate of 5 gives 250, so the cap fills whatever is missing
	// in one step. A value above the maximum is left alone, not lowered.
	return inRate > 0.0f && inValue < inMaximum ? std::min(inRate * inSeconds * inBase, inMaximum - inValue) : 0.0f;
}

} // namespace

PlayerStatus::PlayerStatus() = default;
PlayerStatus::~PlayerStatus() = default;

void PlayerStatus::Describe(engine::TypeDescription& outType)
{
	HumanStatus::Describe(outType);
	outType.Field("m_Stamina", &PlayerStatus::m_Stamina);
	outType.Field("m_Power", &PlayerStatus::m_Power);
	outType.Field("m_HealthWithWhiteEquipment", &PlayerStatus::m_HealthWithWhiteEquipment);
	outType.Field("m_StaminaWithoutEquipment", &PlayerStatus::m_StaminaWithoutEquipment);
	outType.Field("m_PowerWithoutEquipment", &PlayerStatus::m_PowerWithoutEquipment);
	outType.Field("m_StaminaRegeneration", &PlayerStatus::m_StaminaRegeneration);
	outType.Field("m_PowerRegeneration", &PlayerStatus::m_PowerRegeneration);
	outType.Field("m_HealthRegenMod", &PlayerStatus::m_HealthRegenMod);
	outType.Field("m_StaminaRegenMod", &PlayerStatus::m_StaminaRegenMod);
	outType.Field("m_PowerRegenMod", &PlayerStatus::m_PowerRegenMod);
}

void PlayerStatus::HandleCreated()
{
	HumanStatus::HandleCreated();
	OnDestruction.Add(this, &PlayerStatus::HandleOwnDestruction);
	OnDamageReceived.Add(this, &PlayerStatus::Scream);
	m_ScreamGO = engine::SceneObject::Create("Scream o");
	Extensions::LinkAndResetTransform(*m_ScreamGO, &Holder());
	// The maxima start at 0, and Regained returns 0 for a value at or above its maximum. Without
	// this call stamina and power would not regenerate, and Restart would set both to 0.
	UpdatePowerValues();
	// Must be set before BlockInput below, which does nothing while this is false.
	m_IsController = NetworkingUtilities::IsController(*this);
	// Only the player's own client plays the hurt sounds.
	if (m_IsController)
	{
		StartTask(PreloadSpeech());
	}
	// Locks of destroyed owners last until the next unlock. A lesson that lost its connection would prevent the player
	// from changing weapons in the next match.
	BlockInput(false);
}

engine::Task PlayerStatus::PreloadSpeech()
{
	// The speech manager may not exist yet when the player is created, so the task waits for it.
	engine::Until isThere([] { return SpeechManager::Instance() != nullptr; });
	co_await isThere;
	for (const char* id : HURT_SOUNDS)
	{
		SpeechManager::Instance()->PreloadSpeech(id);
	}
}

// Hurt sounds, audible only to the player themselves.
void PlayerStatus::Scream(float inDamage, float /*inShield*/, float inHealth, DamageType /*inType*/,
                          const HitInfo* /*inHit*/, bool /*inIsTransferred*/)
{
	const double now = engine::Time::Now();
	// Healing arrives as negative damage and fails the MIN_PAIN test, and a fatal hit makes no
	// hurt sound. After a sound at 10.0 s the next is possible from 11.5 s; hits in between are
	// dropped and don't extend the wait.
	if (!m_IsController || inDamage < MIN_PAIN || inHealth <= 0.0f || now < m_NextScream)
	{
		return;
	}
	m_NextScream = now + SECONDS_BETWEEN_SCREAMS;
	std::string sound = HURT_SOUNDS[engine::Random::Range(0, int(std::size(HURT_SOUNDS)))];
	const auto* player = GetComponent<PlayerData>();
	if (player != nullptr && !PlayerDefs::GetIsMaleForCharacter(player->CurrentCharacter()))
	{
		sound += "_Woman";
	}
	SpeechManager::PlaySpeech(
	    {.SpeechId = sound, .TalkingObject = m_ScreamGO, .DisablesSubtitles = true, .IsBackground = true});
}

void PlayerStatus::HandleEnabled()
{
	HumanStatus::HandleEnabled();
	// Each start takes a new id, so a loop left over from an earlier enabling finds a different
	// number when it wakes and ends. Two loops never regenerate side by side.
	StartTask(Regenerate(++m_RegenerationCoroutineID));
}

void PlayerStatus::HandleDisabled()
{
	HumanStatus::HandleDisabled();
	++m_RegenerationCoroutineID;
	// Being disabled in the middle of DoInvincibility must not leave the player invulnerable.
	m_RemoveHPSPWhenDamaged = true;
}

void PlayerStatus::HandleDestroyed()
{
	HumanStatus::HandleDestroyed();
	BlockInput(false);
}

void PlayerStatus::SetStamina(float inValue)
{
	m_Stamina = inValue;
	OnStaminaChanged(inValue);
}

void PlayerStatus::SetPower(float inValue)
{
	m_Power = inValue;
	OnPowerChanged(inValue);
}

void PlayerStatus::UpdatePowerValues()
{
	m_MaximumStamina = m_Stamina;
	m_MaximumPower = m_Power;
}

void PlayerStatus::SetReloaderBase(engine::Ref<::ReloaderBase> inReloader)
{
	m_ReloaderBase = std::move(inReloader);
}

engine::Task PlayerStatus::Regenerate(int inId)
{
	co_await engine::Seconds(REGENERATION_SECONDS);
	while (inId == m_RegenerationCoroutineID)
	{
		RegenerateAll(REGENERATION_SECONDS);
		co_await engine::Seconds(REGENERATION_SECONDS);
	}
}

void PlayerStatus::RegenerateAll(float inSeconds)
{
	const float health =
	    Regained(ActualHP(), MaximumHP(), m_HealthWithWhiteEquipment, ModifiedHealthRegeneration(), inSeconds);
	// The dead don't heal, but stamina and power below regenerate regardless of death. The health
	// rate is the modifier alone, so at its default of 0 health stays as it is.
	if (health != 0.0f && !IsDeath())
	{
		SetHPDoDamage(ActualHP() + health);
	}
	const float stamina =
	    Regained(m_Stamina, m_MaximumStamina, m_StaminaWithoutEquipment, ModifiedStaminaRegeneration(), inSeconds);
	if (stamina != 0.0f)
	{
		SetStamina(m_Stamina + stamina);
	}
	const float power =
	    Regained(m_Power, m_MaximumPower, m_PowerWithoutEquipment, ModifiedPowerRegeneration(), inSeconds);
	if (power != 0.0f)
	{
		SetPower(m_Power + power);
	}
}

bool PlayerStatus::CanBlockControlls() const
{
	// False on a host even for its own player, so input is locked only on a pure client.
	return m_IsController && !NetworkingUtilities::IsServer();
}

void PlayerStatus::BlockInput(bool inBlock)
{
	InputSystem::InputManager* input = InputSystem::InputManager::Instance();
	if (input != nullptr && CanBlockControlls())
	{
		input->BlockAll(inBlock, *this);
	}
}

void PlayerStatus::Restart()
{
	// Comes before the base class restores the health, so that listeners get the real change: from
	// -10 to 100 they receive -110. Afterwards the difference would be 0.
	SetHPDoDamage(MaximumHP());
	SetStamina(m_MaximumStamina);
	SetPower(m_MaximumPower);
	HumanStatus::Restart();
	BlockInput(false);
}

// Players are invulnerable in the tutorial, independently of spawn protection.
bool PlayerStatus::IsProtectedByTutorial() const
{
	return GameDefs::GameMode::IsTutorial() && IsEnabled();
}

float PlayerStatus::RemoveShield(float inDamage)
{
	// Returning 0 leaves nothing for RemoveHealth. As health and shield both stay the same,
	// DoDamage reports the hit with 0 damage, but still transfers the full amount. SetHPDoDamage
	// doesn't pass through here and still changes health.
	return IsProtectedByTutorial() ? 0.0f : HumanStatus::RemoveShield(inDamage);
}

float PlayerStatus::RemoveHealth(float inDamage)
{
	return IsProtectedByTutorial() ? ActualHP() : HumanStatus::RemoveHealth(inDamage);
}

engine::Task PlayerStatus::DoInvincibility()
{
	m_RemoveHPSPWhenDamaged = false;
	co_await engine::Seconds(1.0);
	m_RemoveHPSPWhenDamaged = true;
}

void PlayerStatus::HandleOwnDestruction(float, DamageType, const HitInfo*)
{
	if (m_ReloaderBase)
	{
		ReloadAudio::StopAudio();
	}
	BlockInput(true);
}
