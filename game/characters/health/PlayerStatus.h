#pragma once

#include "game/characters/health/HumanStatus.h"

#include <array>

class ReloaderBase;

// Health, stamina and power of a player. Abilities use power, which regenerates. Sprinting requires stamina, but
// nothing uses it up.
class PlayerStatus final : public HumanStatus
{
public:
	static constexpr std::array<const char*, 4> DYING_SOUNDS = {"PlayerDying1", "PlayerDying2", "PlayerDying3",
	                                                            "PlayerDying4"}; // unused; see chatter.json

	engine::Event<float> OnStaminaChanged;
	engine::Event<float> OnPowerChanged;

	PlayerStatus();
	~PlayerStatus() override;

	float ActualStamina() const { return m_Stamina; }
	void SetStamina(float inValue);
	float ActualPower() const { return m_Power; }
	void SetPower(float inValue);
	// Makes the current stamina and power the maximum.
	void UpdatePowerValues();

	// Per second, as a fraction of the base value. 0: no regeneration.
	float ModifiedHealthRegeneration() const { return m_HealthRegenMod; }
	float ModifiedStaminaRegeneration() const { return m_StaminaRegeneration * (m_StaminaRegenMod + 1.0f); }
	float ModifiedPowerRegeneration() const { return m_PowerRegeneration * (m_PowerRegenMod + 1.0f); }

	// Of the first-person weapon in the hands.
	::ReloaderBase* ReloaderBase() const { return m_ReloaderBase.Get(); }
	void SetReloaderBase(engine::Ref<::ReloaderBase> inReloader);

	// Whether this is the local player.
	bool CanBlockControlls() const;

	float RemoveShield(float inDamage) override;
	float RemoveHealth(float inDamage) override;
	void Restart() override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

	// --- Not called yet ---
	float MaximumStamina() const { return m_MaximumStamina; }
	void SetMaximumStamina(float inValue) { m_MaximumStamina = inValue; }
	float MaximumPower() const { return m_MaximumPower; }
	void SetMaximumPower(float inValue) { m_MaximumPower = inValue; }
	void SetHealthRegenMod(float inValue) { m_HealthRegenMod = inValue; }
	void SetStaminaRegenMod(float inValue) { m_StaminaRegenMod = inValue; }
	void SetPowerRegenMod(float inValue) { m_PowerRegenMod = inValue; }
	// Source of the player's voice.
	engine::SceneObject* ScreamObject() const { return m_ScreamGO.Get(); }
	// Makes the player invulnerable for a second.
	engine::Task DoInvincibility();

private:
	engine::Task PreloadSpeech();
	void Scream(float inDamage, float inShield, float inHealth, DamageType inType, const HitInfo* inHit,
	            bool inIsTransferred);
	engine::Task Regenerate(int inId);
	void RegenerateAll(float inSeconds);
	void BlockInput(bool inBlock);
	bool IsProtectedByTutorial() const;
	void HandleOwnDestruction(float inRemainingHP, DamageType inType, const HitInfo* inHit);

	float m_Stamina = 100.0f;
	float m_Power = 100.0f;
	// Base values for the regeneration rates.
	float m_HealthWithWhiteEquipment = 100.0f;
	float m_StaminaWithoutEquipment = 100.0f;
	float m_PowerWithoutEquipment = 100.0f;
	float m_StaminaRegeneration = 5.0f;
	float m_PowerRegeneration = 3.0f;

	float m_MaximumStamina = 0.0f;
	float m_MaximumPower = 0.0f;
	float m_HealthRegenMod = 0.0f;
	float m_StaminaRegenMod = 0.0f;
	float m_PowerRegenMod = 0.0f;
	int m_RegenerationCoroutineID = 0;
	bool m_IsController = false;
	engine::Ref<::ReloaderBase> m_ReloaderBase;
	engine::Ref<engine::SceneObject> m_ScreamGO;
	double m_NextScream = 0.0;
};
