#pragma once

#include "engine/core/Component.h"
#include "game/core/scene/ComponentSingleton.h"

#include <vector>

class BasicBrain;

// Place in a level where bots can deploy a sentry gun or a trip mine. Exists only on the server. Locked while a
// character stands there.
class AbilityHint : public engine::Component
{
public:
	using BrainList = std::vector<engine::Ref<BasicBrain>>;

	using Filter = bool (*)(const AbilityHint&);

	const BrainList& LockedBy() const { return m_LockedBy; }

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;
	void HandleUpdate() override;
	void HandleDestroyed() override;

private:
	float m_Radius = 1.0f;
	BrainList m_LockedBy;
	int m_FrameCounter = 0;
};

// All hints of one type, in the order of their registration.
class AbilityHintList
{
public:
	void AddHint(AbilityHint& inHint) { m_HintList.emplace_back(inHint); }
	// Returns the closest unlocked hint that inFits accepts, or nullptr. inBrainToIgnore doesn't lock it by standing
	// there.
	AbilityHint* GetClosestUnlockedHintInGivenRadius(const engine::Vector3& inPosition, float inRadius,
	                                                 const BasicBrain* inBrainToIgnore,
	                                                 AbilityHint::Filter inFits = nullptr) const;

private:
	std::vector<engine::Ref<AbilityHint>> m_HintList;
};

class SentryGunHintManager final : public Singletons::ComponentSingleton<SentryGunHintManager>, public AbilityHintList
{
};

class TripMineHintManager final : public Singletons::ComponentSingleton<TripMineHintManager>, public AbilityHintList
{
};

class SentryGunHint final : public AbilityHint
{
public:
	static void Describe(engine::TypeDescription& outType) { AbilityHint::Describe(outType); }
	void HandleStarted() override;
};

class TripMineHint final : public AbilityHint
{
public:
	static void Describe(engine::TypeDescription& outType) { AbilityHint::Describe(outType); }
	void HandleStarted() override;
};
