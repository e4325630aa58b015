#pragma once

#include "engine/core/Event.h"
#include "game/characters/records/BaseMemory.h"
#include "game/core/messages/SmartValue.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/defs/characters/EnemyDefs.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <memory>
#include <vector>

namespace engine
{
class NavigationPath;
}

class DistanceInfo2;
class Drill;
class GroundCover;
class HumanAudioHolder;
class HumanBrain;
class HumanResources;
class POIItem;
struct CoverData;

// What the brain of a human knows.
class HumanMemory final : public BaseMemory
{
public:
	static constexpr auto NO_DAMAGE_TYPE = static_cast<DestructionDefs::DamageType>(-1);

	// What the character is after.
	struct Targets
	{
		// Every setting, also of the same place.
		engine::Event<engine::Vector3> OnRecommendMovePositionChanged;

		engine::Ref<BasicBrain> RecommendedTarget; // the enemy that its squad gave it
		engine::Vector3 RecommendedTargetPosition; // where it was seen last; zero: nowhere
		float RecommendedTargetDesirability = 0.0f;
		SmartData::Observed::SmartValueClass<engine::Ref<GroundCover>> RecommendedCover;
		SmartData::Observed::SmartValueClass<engine::Ref<GroundCover>> LastUsedCover;
		SmartData::Observed::SmartValueClass<engine::Ref<Drill>> RecommendedDrill; // the safe to work on, or to guard
		SmartData::Observed::SmartValueClass<std::shared_ptr<engine::NavigationPath>> LastComputedPathOutOfAgent;
		std::shared_ptr<std::vector<CoverData>> RecommendedCoverData; // the cover as each enemy sees it
		std::shared_ptr<DistanceInfo2> RecommendedMovePositionDistance;
		SmartData::Observed::SmartValue<bool> IsInValidPosition{true}; // nobody has pushed it away
		SmartData::Observed::SmartValue<bool> IsPusher{false};         // the one of its squad that goes ahead

		const engine::Vector3& RecommendedMovePosition() const { return m_RecommendedMovePosition; }
		void SetRecommendedMovePosition(const engine::Vector3& inPosition);
		void Initialize();

	private:
		engine::Vector3 m_RecommendedMovePosition;
	};

	// What the body can do and how it is.
	struct Status
	{
		bool IsInRagdoll = false; // or frozen
		bool IsInIdle = false;    // nothing has alarmed it yet
		bool CanStand = false;
		bool CanLieProne = false;
		bool CanJumpStandart = false;
		bool CanJumpToProne = false;
		bool CanScream = false;
		bool CanVomit = false;
		bool CanSpitDistance = false;
		WeaponDefs::WeaponID WeaponID = WeaponDefs::WeaponID::Hands;

		// How much the first has lately been hurt by the second, in whole points.
		static int GetDamageTakenFrom(const BasicBrain& inFromBrain, const BasicBrain& inToBrain);
	};

	// What a level or a crossing makes the body do.
	struct Script
	{
		enum class ScriptPOIMoveSpeed
		{
			NoChange = 0,
			Slow = 1,
			Fast = 2
		};

		enum class WeaponStatuses
		{
			Unknown = 0,
			Off = 1,
			On = 2,
			Running = 3,
			Damaged = 4
		};

		engine::Vector3 StartingPosition;
		float BlockStandUpAfterSpawn = 0.0f; // seconds
		bool BlockJumping = false;
		bool ScriptOverride = false; // the body looks where the script says
		bool SideSwitched = false;
		bool IsBarAnimationRunning = false; // it crosses a railing
		engine::Vector3 BarEndPosition;
		engine::Ref<POIItem> ActualPOI;
		ScriptPOIMoveSpeed ActualPOIMoveSpeed = ScriptPOIMoveSpeed::NoChange;
		bool IsPOIAnimationRunning = false;
		float ScriptAnimationParameter = 0.0f;
		SmartData::Observed::SmartValue<EnemyDefs::ScriptEventType> ScriptAnimation{EnemyDefs::ScriptEventType::None};
		engine::Vector3 LookDirection;
		SmartData::Observed::SmartValue<WeaponStatuses> WeaponStatus{WeaponStatuses::Unknown};
		// Set to a type of damage, it kills the human by that.
		SmartData::Observed::SmartValue<DestructionDefs::DamageType> SimulateDeath{NO_DAMAGE_TYPE};

		void Initialize();
	};

	struct Audio
	{
		engine::Ref<HumanAudioHolder> AudioHolder; // the voice
	};

	struct Movement
	{
		engine::Vector3 m_ControllerVelocity; // as the body really moved
	};

	explicit HumanMemory(TeamAIDefs::Side inSide);
	~HumanMemory() override;

	HumanMemory::Targets Targets;
	HumanMemory::Status Status;
	HumanMemory::Script Script;
	HumanMemory::Audio Audio;
	HumanMemory::Movement Movement;

	engine::Ref<engine::SceneObject> HeadTransform;
	engine::Ref<engine::SceneObject> ChestTransform;
	// The blackboard; none for players.
	std::shared_ptr<::HumanResources> HumanResources;
	engine::Ref<::HumanBrain> HumanBrain;

	// Keeps the last place where it saw its enemy.
	void Initialize() override;
	void Release() override;

	engine::SceneObject* GetReferenceTransform() const override;
	engine::SceneObject* GetShootAtTransform() const override { return ChestTransform.Get(); }
	engine::SceneObject* GetCriticalShootAtTransform() const override { return HeadTransform.Get(); }

	// Bodies get their ability late.
	void RefreshAbilityWrapperIfMissing();

private:
	void HandleRecommendedMovePosition(engine::Vector3 inPosition);
	void ForgetTargets();
};
