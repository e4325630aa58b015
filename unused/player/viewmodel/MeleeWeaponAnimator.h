#pragma once

#include "game/input/actions/InputDefs.h"
#include "game/player/viewmodel/WeaponAnimatorBase.h"

// Swings to the side to which the player moves, and from above while the player aims.
class MeleeWeaponAnimator final : public WeaponAnimatorBase
{
public:
	enum class SwingType
	{
		VersionKatana = 1,
		VersionPickaxe = 2,
		VersionKnife = 3,
		VersionBoxer = 4
	};

	enum class MeleeSwing
	{
		None = 0,
		Center = 3,
		Right = 4,
		Left = 5
	};

	void OnMeleeBigStateChanged(Progress inProgress, MeleeBigType inType)
	{
		FireOnBigMeleeStateChangedEvent(inProgress, inType);
	}
	void RestoreAnimatorValues() override {}

	// --- Called by clips, with a damage factor that is not used ---
	void OnAttackBegan(float) { FireOnShootStateChangedEvent(Progress::Began, ShootType::Standart); }
	void OnAttackEnded() { FireOnShootStateChangedEvent(Progress::Ended, ShootType::Standart); }
	void OnAttackA1Began(float) { FireOnShootStateChangedEvent(Progress::Began, ShootType::Alternative1); }
	void OnAttackA1Ended() { FireOnShootStateChangedEvent(Progress::Ended, ShootType::Alternative1); }
	void OnAttackA2Began(float) { FireOnShootStateChangedEvent(Progress::Began, ShootType::Alternative2); }
	void OnAttackA2Ended() { FireOnShootStateChangedEvent(Progress::Ended, ShootType::Alternative2); }

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;

protected:
	AnimatorCallbacks GetAnimatorCallbackConfiguration() override;
	void HandleWantAttack(bool inWants) override;
	void HandleWantAim(bool) override {}
	void HandleWeaponHandling(float inSpeed) override;

private:
	enum class Direction
	{
		Up,
		Right,
		Left
	};

	MeleeBigType TypeOf(Direction inDirection) const;
	void SetSwing(MeleeSwing inSwing);
	void HandleAimButton(const InputSystem::InputDefs::ButtonStateInfo& inState);

	bool m_IsChoppingFromUp = false;
	SwingType m_SwingType = SwingType::VersionKatana;
};
