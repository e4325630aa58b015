#pragma once

#include "engine/core/Component.h"
#include "game/defs/characters/DestructionDefs.h"

struct HitInfo;
class PlayerStatus;

// Haptic feedback (rumble): vibrates a gamepad that supports it for the player's shots and hits.
class HapticFeedback final : public engine::Component
{
public:
	enum class HapticTypes
	{
		LightImpact,
		HeavyImpact,
		Failure
	};

	static inline bool Enabled = false; // the player's setting

	// For a shot of the weapon in the player's hands.
	static void Gunshot();
	static void CommonHaptic(HapticTypes inType);
	static bool IsSupported();

	void HandleStarted() override;

private:
	using DamageType = DestructionDefs::DamageType;

	void OnDamageReceived(float inDamage, float inShield, float inHealth, DamageType inType, const HitInfo* inHit,
	                      bool inIsTransferred);
	void OnDestruction(float inHealth, DamageType inType, const HitInfo* inHit);
	void OnReset() { m_Enabled = true; }
	void OnSettingsChanged(bool inIsEnabled) { Enabled = inIsEnabled; }

	engine::Ref<PlayerStatus> m_Status;

	static inline bool m_Enabled = false; // false while the player is dead
};
