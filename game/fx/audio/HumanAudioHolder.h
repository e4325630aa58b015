#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"

#include <memory>
#include <vector>

namespace engine
{
class AudioClip;
class AudioSource;
template <class Record>
class RecordDescription;
} // namespace engine

// Voice lines of an AI human, by situation.
class HumanAudioHolder final : public engine::Component
{
public:
	enum class Category
	{
		BattleStarted = 0,
		OnPosition = 1,
		Retreat = 2,
		Confirm = 3,
		SeeEnemy = 4,
		AttackMelee = 5,
		AttackShoot = 6,
		AttackGrenade = 7,
		Reloading = 8,
		TakingHits = 9,
		Death = 10,
		TargetHit = 11,
		TargetDeath = 12,
		TargetLost = 13,
		CoverFire = 14,
		SearchingArea = 15
	};
	static constexpr int CATEGORY_COUNT = 16;

	engine::Event<Category> OnSoundPlayed;

	// Returns nullptr if it has no lines for the category.
	const std::vector<std::shared_ptr<engine::AudioClip>>* Clips(Category inCategory) const;
	engine::AudioSource* AudioSource() const { return m_AudioSource.Get(); }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	struct ClipsHolder
	{
		Category m_Category = Category::BattleStarted;
		std::vector<std::shared_ptr<engine::AudioClip>> m_AudioClips;

		static void Describe(engine::RecordDescription<ClipsHolder>& outRecord);
	};

	std::vector<ClipsHolder> m_AudioClips;
	engine::Ref<engine::AudioSource> m_AudioSource;
};
