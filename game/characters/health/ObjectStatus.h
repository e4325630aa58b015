#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/defs/characters/DestructionDefs.h"

#include <vector>

namespace engine
{
template <class Record>
class RecordDescription;
}

struct HitInfo;

// Health and a shield before it.
class ObjectStatusBase : public engine::Component
{
public:
	engine::Event<> OnReset;

	// Writing them tells nobody, and nobody dies of it.
	float ActualHP() const { return m_HP; }
	void SetActualHP(float inValue) { m_HP = inValue; }
	float ActualSP() const { return m_SP; }
	void SetActualSP(float inValue) { m_SP = inValue; }
	float MaximumHP() const { return m_MaxHP; }
	void SetMaximumHP(float inValue) { m_MaxHP = inValue; }
	float MaximumSP() const { return m_MaxSP; }
	void SetMaximumSP(float inValue) { m_MaxSP = inValue; }
	bool IsDeath() const { return m_IsDeath; }
	void SetIsDeath(bool inValue) { m_IsDeath = inValue; }
	// What there is and how much there can be.
	void ResetHP(float inValue);
	void ResetSP(float inValue);

	// Gives back what the shield did not hold off.
	virtual float RemoveShield(float inDamage);
	// Gives back what is left, which may be below 0.
	virtual float RemoveHealth(float inDamage);
	// Alive and well again, also when it was alive.
	virtual void Restart();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	float m_HP = 100.0f;
	float m_SP = 100.0f;
	float m_MaxHP = 0.0f;
	float m_MaxSP = 0.0f;
	bool m_IsDeath = false;
};

// The order of things when something is hurt. Whoever derives from it says who else is hurt and who hears of it.
template <class T_HitInfo>
class ObjectStatusTemplate : public ObjectStatusBase
{
public:
	using DamageType = DestructionDefs::DamageType;

	// The one way in which damage is dealt; a transferred one reaches this status through another. A hit may be none.
	virtual void DoDamage(float inDamage, DamageType inType, const T_HitInfo* inHit, bool inIsTransferred = false)
	{
		const float health = ActualHP();
		const float shield = ActualSP();
		RemoveHealth(RemoveShield(inDamage));
		// In full, whatever the shield held off here.
		TransferDamage(inDamage, inType, inHit);
		const bool isUnhurt = ActualHP() == health && ActualSP() == shield;
		SendDamageEvents(isUnhurt ? 0.0f : inDamage, inType, inHit, inIsTransferred);
		HandleDeath(ActualHP(), inType, inHit);
	}

	// A push.
	virtual void ApplyForce(float inForce, const T_HitInfo* inHit, bool inIsTransferred = false)
	{
		SendForceEvents(inForce, inHit, inIsTransferred);
		TransferForce(inForce, inHit);
	}

	// For healing, and for clients that follow the server: the change is told of as damage, a rise as a negative one.
	// Whoever dies of it dies of that cause, with so much health less than none.
	void SetHPDoDamage(float inNewHP, DamageType inCause = DamageType::Script, float inOverkill = 0.0f)
	{
		const float change = ActualHP() - inNewHP;
		SetActualHP(inNewHP);
		SendDamageEvents(change, DamageType::Script, nullptr, false);
		TransferDamage(change, DamageType::Script, nullptr);
		HandleDeath(ActualHP() - inOverkill, inCause, nullptr);
	}

	// Dies when it has to, once a life.
	virtual void HandleDeath(float inRemainingHP, DamageType inType, const T_HitInfo* inHit)
	{
		if (inRemainingHP <= 0.0f && !IsDeath())
		{
			SetIsDeath(true);
			SendDestructionEvents(inRemainingHP, inType, inHit);
		}
	}

protected:
	virtual void TransferDamage(float inDamage, DamageType inType, const T_HitInfo* inHit) = 0;
	virtual void TransferForce(float inForce, const T_HitInfo* inHit) = 0;
	virtual void SendDamageEvents(float inDamage, DamageType inType, const T_HitInfo* inHit, bool inIsTransferred) = 0;
	virtual void SendForceEvents(float inForce, const T_HitInfo* inHit, bool inIsTransferred) = 0;
	virtual void SendDestructionEvents(float inRemainingHP, DamageType inType, const T_HitInfo* inHit) = 0;
};

// Everything that can be hurt carries one: people, each part of their bodies, turrets, glass. It knows nothing of the
// network: the server's take damage, those of clients follow the server's and tell the same events.
class ObjectStatus : public ObjectStatusTemplate<HitInfo>
{
public:
	struct TransferDamageTo
	{
		float m_Multiplier = 1.0f;
		engine::Ref<ObjectStatus> m_Target;

		static void Describe(engine::RecordDescription<TransferDamageTo>& outRecord);
	};

	// Damage, what is left of shield and health, the hit or none, whether it came through another status. The damage is
	// 0 when nothing was lost.
	engine::Event<float, float, float, DamageType, const HitInfo*, bool> OnDamageReceived;
	// Remaining health, at most 0.
	engine::Event<float, DamageType, const HitInfo*> OnDestruction;
	engine::Event<float, const HitInfo*, bool> OnForceReceived;

	// Without it every hit is told of and passed on, but costs nothing here.
	bool m_RemoveHPSPWhenDamaged = true;

	const std::vector<TransferDamageTo>& TransferTargets() const { return m_TransferDamageTo; }
	// What happens here happens to the target as well, once however often it is added.
	void AddTransferTarget(ObjectStatus& inTarget, float inMultiplier = 1.0f);

	// At once, and without a word of damage.
	virtual void ForceDeath(float inRemainingHP, DamageType inType, const HitInfo* inHit);

	float RemoveShield(float inDamage) override;
	float RemoveHealth(float inDamage) override;

	static void Describe(engine::TypeDescription& outType);

protected:
	void TransferDamage(float inDamage, DamageType inType, const HitInfo* inHit) override;
	void TransferForce(float inForce, const HitInfo* inHit) override;
	void SendDamageEvents(float inDamage, DamageType inType, const HitInfo* inHit, bool inIsTransferred) override;
	void SendForceEvents(float inForce, const HitInfo* inHit, bool inIsTransferred) override;
	void SendDestructionEvents(float inRemainingHP, DamageType inType, const HitInfo* inHit) override;

private:
	std::vector<TransferDamageTo> m_TransferDamageTo; // must lead to no ring
};

// For what needs nothing more.
class ObjectStatusWrapper final : public ObjectStatus
{
};
