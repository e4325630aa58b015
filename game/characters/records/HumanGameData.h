#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"
#include "game/core/messages/SmartValue.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <string>

class HumanBrain;
class HumanStatus;
class WeaponSelector;

// Shared state of a human: what it is doing at the moment. Each component publishes its part here, so that others
// needn't know the component.
class HumanGameData : public engine::Component
{
public:
	engine::Event<bool> OnIsShootingChanged;
	engine::Event<bool> OnIsCrouchingChanged;
	engine::Event<bool> OnIsSprintingChanged;
	engine::Event<bool> OnIsUsingTarget;
	engine::Event<bool> OnIsCarryingBag;
	// Raised by every call of the setter, even if the weapon is the same.
	engine::Event<WeaponDefs::WeaponID> OnCurrentWeaponChanged;
	engine::Event<> OnAbilityUsed; // only on the server

	void HandleCreated() override;

	::HumanBrain* HumanBrain() const { return m_HumanBrain.Get(); }
	void SetHumanBrain(engine::Ref<::HumanBrain> inBrain) { m_HumanBrain = std::move(inBrain); }
	HumanStatus* HumanState() const { return m_HumanState.Get(); }
	void SetHumanState(engine::Ref<HumanStatus> inState) { m_HumanState = std::move(inState); }
	// Root object of the human.
	engine::SceneObject* HumanTransform() const { return m_HumanTransform.Get(); }
	void SetHumanTransform(engine::Ref<engine::SceneObject> inRoot) { m_HumanTransform = std::move(inRoot); }
	// nullptr for humans without first-person weapons.
	::WeaponSelector* WeaponSelector() const { return m_WeaponSelector.Get(); }
	void SetWeaponSelector(engine::Ref<::WeaponSelector> inSelector) { m_WeaponSelector = std::move(inSelector); }

	MultiplayerDefs::Team MultiplayerTeam() const { return m_MultiplayerTeam; }
	void SetMultiplayerTeam(MultiplayerDefs::Team inTeam) { m_MultiplayerTeam = inTeam; }
	MultiplayerDefs::Side MultiplayerSide() const { return m_MultiplayerSide; }
	void SetMultiplayerSide(MultiplayerDefs::Side inSide) { m_MultiplayerSide = inSide; }
	const std::string& PlayerName() const { return m_PlayerName; }
	void SetPlayerName(std::string inName) { m_PlayerName = std::move(inName); }
	int SpriteIndex() const { return m_SpriteIndex; } // of the player's icon
	void SetSpriteIndex(int inIndex) { m_SpriteIndex = inIndex; }

	bool IsShooting() const { return m_IsShooting; }
	void SetIsShooting(bool inValue) { Change(m_IsShooting, inValue, OnIsShootingChanged); }
	bool IsCrouching() const { return m_IsCrouching; }
	void SetIsCrouching(bool inValue) { Change(m_IsCrouching, inValue, OnIsCrouchingChanged); }
	bool IsSprinting() const { return m_IsSprinting; }
	void SetIsSprinting(bool inValue) { Change(m_IsSprinting, inValue, OnIsSprintingChanged); }
	bool IsUsingTarget() const { return m_IsUsingTarget; }
	void SetIsUsingTarget(bool inValue) { Change(m_IsUsingTarget, inValue, OnIsUsingTarget); }
	bool IsCarryingBag() const { return m_IsCarryingBag; }
	void SetIsCarryingBag(bool inValue) { Change(m_IsCarryingBag, inValue, OnIsCarryingBag); }

	bool IsAiming() const { return m_IsAiming; }
	void SetIsAiming(bool inValue) { m_IsAiming = inValue; }
	bool IsReloading() const { return m_IsReloading; }
	void SetIsReloading(bool inValue) { m_IsReloading = inValue; }
	bool IsUsing() const { return m_IsUsing; }
	void SetIsUsing(bool inValue) { m_IsUsing = inValue; }
	bool IsMovementReduced() const { return m_IsMovementReduced; }
	void SetIsMovementReduced(bool inValue) { m_IsMovementReduced = inValue; }
	bool IsChangingWeapon() const { return m_IsChangingWeapon; }
	void SetIsChangingWeapon(bool inValue) { m_IsChangingWeapon = inValue; }

	WeaponDefs::WeaponID CurrentWeapon() const { return m_CurrentWeapon; }
	void SetCurrentWeapon(WeaponDefs::WeaponID inWeapon);
	WeaponDefs::WeaponTypeCategory CurrentWeaponType() const { return m_CurrentWeaponType; }
	// Filled fraction of the magazine.
	SmartData::Observed::SmartValue<float>& CurrentWeaponAmmoRelative() { return m_CurrentWeaponAmmoRelative; }

	// Settings for rendering the first-person weapon.
	float WeaponCameraFOV() const { return m_WeaponCameraFOV; }
	void SetWeaponCameraFOV(float inValue) { m_WeaponCameraFOV = inValue; }
	float WeaponCameraFOVMultiplier() const { return m_WeaponCameraFOVMultiplier; }
	void SetWeaponCameraFOVMultiplier(float inValue) { m_WeaponCameraFOVMultiplier = inValue; }
	float WeaponCameraZCompress() const { return m_WeaponCameraZCompress; }
	void SetWeaponCameraZCompress(float inValue) { m_WeaponCameraZCompress = inValue; }
	const engine::Color& WeaponShineColor() const { return m_WeaponShineColor; }

	// --- Not called yet ---
	void SetCurrentWeaponType(WeaponDefs::WeaponTypeCategory inType) { m_CurrentWeaponType = inType; }
	void SetWeaponShineColor(const engine::Color& inColor) { m_WeaponShineColor = inColor; }

private:
	static void Change(bool& outFlag, bool inValue, const engine::Event<bool>& inEvent);

	engine::Ref<::HumanBrain> m_HumanBrain;
	engine::Ref<HumanStatus> m_HumanState;
	engine::Ref<engine::SceneObject> m_HumanTransform;
	engine::Ref<::WeaponSelector> m_WeaponSelector;

	MultiplayerDefs::Team m_MultiplayerTeam = MultiplayerDefs::Team::NoTeam;
	MultiplayerDefs::Side m_MultiplayerSide = MultiplayerDefs::Side::NoSide;
	std::string m_PlayerName;
	int m_SpriteIndex = 0;

	bool m_IsShooting = false;
	bool m_IsCrouching = false;
	bool m_IsSprinting = false;
	bool m_IsUsingTarget = false;
	bool m_IsCarryingBag = false;
	bool m_IsAiming = false;
	bool m_IsReloading = false;
	bool m_IsUsing = false;
	bool m_IsMovementReduced = false;
	bool m_IsChangingWeapon = false;

	WeaponDefs::WeaponID m_CurrentWeapon{};
	WeaponDefs::WeaponTypeCategory m_CurrentWeaponType = WeaponDefs::WeaponTypeCategory::None;
	SmartData::Observed::SmartValue<float> m_CurrentWeaponAmmoRelative;

	float m_WeaponCameraFOV = 1.0f;
	float m_WeaponCameraFOVMultiplier = 1.0f;
	float m_WeaponCameraZCompress = 1.0f;
	engine::Color m_WeaponShineColor{0.0f, 0.0f, 0.0f, 0.0f};
};
