/*
 * Defines the shooting data and the common base for parts that play shooting. Derived classes
 * implement the setters, while outside code reports progress through the Fire methods, which
 * forward it to the events. The data's weapon checks also decide which melee attacks are
 * available.
 */
#pragma once

#include "game/characters/animation/PartBase.h"
#include "game/defs/weapons/WeaponDefs.h"

// Shooting, reloading and spitting. The animator plays them, and the weapon follows the animator's events.
class PartAttackShoot : public PartBase
{
public:
	struct AttackShootData
	{
		// Off by default, so without an entry in the data OnPartEnabled leaves shooting alone.
		bool m_CanShoot = false;
		bool m_CanSpit = false;
		bool m_CanLean = true;
		std::vector<WeaponDefs::WeaponTypeCategory> m_WeaponCategories; // kinds of weapons it can carry

		bool HasBigWeapon() const;
		bool HasSmallWeapon() const;
		bool HasBlade() const;

		static void Describe(engine::RecordDescription<AttackShootData>& outRecord);
	};

	enum class ShootingState
	{
		None,
		StartedInstantly,
		Starting,
		Shooting,
		Stopping
	};

	engine::Event<ReactionDefs::AnimatorStateProgress> OnReloadStateChanged;
	engine::Event<ShootingState> OnAttackStateChanged;
	engine::Event<ReactionDefs::AnimatorStateProgress> OnSpitStateChanged;
	engine::Event<int> OnSpitEvent;

	// The data is kept by reference and must outlive the part.
	PartAttackShoot(const AttackShootData& inData, HumanAnimator& inHumanAnimator)
	    : PartBase(inHumanAnimator), m_AttackShootData(inData)
	{
	}

	virtual void SetShoot(bool inValue) = 0;
	virtual void SetWeaponID(WeaponDefs::WeaponID inValue) = 0;
	virtual void SetAmmoFull(bool inValue) = 0;
	virtual void SetShootBlind(bool inValue) = 0;
	virtual void SetWeaponShootHandling(bool inValue) = 0;

	// Forwards the state as it is: repeated states are raised again, and no order is enforced.
	void FireShootStateChanged(ShootingState inState) { OnAttackStateChanged(inState); }
	void FireReloadStateChanged(ReactionDefs::AnimatorStateProgress inProgress) { OnReloadStateChanged(inProgress); }

	void OnPartEnabled() override;

protected:
	const AttackShootData& m_AttackShootData;
};
