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

// What the brain of a human knows. Its requests to the body are on the blackboard, HumanResources.
class HumanMemory final : public BaseMemory
{
public:
	static constexpr auto NO_DAMAGE_TYPE = static_cast<DestructionDefs::DamageType>(-1);

	// The character's current enemy, destination, cover and safe.
	struct Targets
	{
		// Raised by every assignment, also of the same position.
		engine::Event<engine::Vector3> OnRecommendMovePositionChanged;

		engine::Ref<BasicBrain> RecommendedTarget; // the enemy assigned by the squad
		engine::Vector3 RecommendedTargetPosition; // position to shoot or throw at; zero: none
		float RecommendedTargetDesirability = 0.0f;
		SmartData::Observed::SmartValueClass<engine::Ref<GroundCover>> RecommendedCover;
		SmartData::Observed::SmartValueClass<engine::Ref<GroundCover>> LastUsedCover;
		SmartData::Observed::SmartValueClass<engine::Ref<Drill>> RecommendedDrill; // the safe to work on, or to guard
		SmartData::Observed::SmartValueClass<std::shared_ptr<engine::NavigationPath>> LastComputedPathOutOfAgent;
		std::shared_ptr<std::vector<CoverData>> RecommendedCoverData; // ratings of the cover against each enemy
		std::shared_ptr<DistanceInfo2> RecommendedMovePositionDistance;
		SmartData::Observed::SmartValue<bool> IsInValidPosition{true}; // false if something moved the body away
		SmartData::Observed::SmartValue<bool> IsPusher{false};         // leads the advance of its squad

		void SetRecommendedMovePosition(const engine::Vector3& inPosition);
		void Initialize();

		// --- Not called yet ---
		const engine::Vector3& RecommendedMovePosition() const { return m_RecommendedMovePosition; }

	private:
		engine::Vector3 m_RecommendedMovePosition;
	};

	// Abilities and condition of the body.
	struct Status
	{
		bool IsInRagdoll = false; // or frozen
		bool IsInIdle = false;    // not alerted yet
		bool CanStand = false;
		bool CanLieProne = false;
		bool CanJumpStandart = false;
		bool CanJumpToProne = false;
		bool CanScream = false;
		bool CanVomit = false;
		bool CanSpitDistance = false;
		WeaponDefs::WeaponID WeaponID = WeaponDefs::BARE_HANDS;

		// Returns the recent damage to inFromBrain by inToBrain, in whole points.
		static int GetDamageTakenFrom(const BasicBrain& inFromBrain, const BasicBrain& inToBrain);
	};

	// Control of the body by a level's script or an off-mesh link.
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
		bool ScriptOverride = false; // a script or off-mesh link controls the body
		bool SideSwitched = false;
		bool IsBarAnimationRunning = false; // vaulting over a bar
		engine::Vector3 BarEndPosition;
		engine::Ref<POIItem> ActualPOI; // no map has one yet
		ScriptPOIMoveSpeed ActualPOIMoveSpeed = ScriptPOIMoveSpeed::NoChange;
		bool IsPOIAnimationRunning = false;
		float ScriptAnimationParameter = 0.0f;
		SmartData::Observed::SmartValue<EnemyDefs::ScriptEventType> ScriptAnimation{EnemyDefs::ScriptEventType::None};
		engine::Vector3 LookDirection;
		SmartData::Observed::SmartValue<WeaponStatuses> WeaponStatus{WeaponStatuses::Unknown};
		// Setting a damage type kills the human with it.
		SmartData::Observed::SmartValue<DestructionDefs::DamageType> SimulateDeath{NO_DAMAGE_TYPE};

		void Initialize();
	};

	struct Audio
	{
		engine::Ref<HumanAudioHolder> AudioHolder; // the voice
	};

	struct Movement
	{
		engine::Vector3 m_ControllerVelocity; // actual velocity of the body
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
	// The blackboard. Null for players.
	std::shared_ptr<::HumanResources> HumanResources;
	engine::Ref<::HumanBrain> HumanBrain;

	// Unlike the base class, keeps LastSeenPosition: where enemies last saw this character.
	void Initialize() override;
	void Release() override;

	engine::SceneObject* GetReferenceTransform() const override;
	engine::SceneObject* GetShootAtTransform() const override { return ChestTransform.Get(); }
	engine::SceneObject* GetCriticalShootAtTransform() const override { return HeadTransform.Get(); }

	// Looks for the ability, which is loaded later than the body.
	void RefreshAbilityWrapperIfMissing();

private:
	void HandleRecommendedMovePosition(engine::Vector3 inPosition);
	void ForgetTargets();
};
