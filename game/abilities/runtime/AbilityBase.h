#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/abilities/runtime/AbilityValues.h"
#include "game/core/scene/TimedObject.h"
#include "game/fx/audio/ChatterType.h"
#include "game/input/actions/InputDefs.h"
#include "game/settings/controls/ActionControlType.h"

#include <memory>
#include <vector>

namespace engine
{
class Connection;
class NetEntity;
class Template;
} // namespace engine

class AbilityManager;
class BasicBrain;
class HumanGameData;
class PlayerData;
class PlayerGameData;
struct AbilityToken;

// Special ability of a player's character. It is executed on the server, which decides and takes the cost, and then on
// the client of its player, which shows it.
//
// Its template is inactive: call `SetupAbility` after putting it below a character and before activating it.
class AbilityBase : public engine::Component, protected AbilityValues
{
public:
	engine::Event<AbilityBase&, BasicBrain*> OnAbilityUsed;
	engine::Event<AbilityBase&> OnAbilityFinishedPreparing;
	engine::Event<AbilityBase&> OnAbilityFinished;
	engine::Event<AbilityBase&, bool> OnAbilityEnabled;

	// State of the ability's button: cooldown (`Loading`), ready or in use.
	enum class NetworkState
	{
		Stopped = 0,
		Loading = 1,
		Ready = 2,
		Using = 3
	};

	AbilityBase();
	~AbilityBase() override;

	virtual void SetupAbility(::AbilityType inType);
	// Starts a use. Returns false if the ability can't be used now.
	bool Execute();
	virtual bool CanBeAbilityUsed() const;

	::AbilityType AbilityType() const { return m_AbilityType; }
	::PlayerData* PlayerData() const { return m_PlayerData.Get(); }
	::PlayerGameData* PlayerGameData() const { return m_PlayerGameData.Get(); }
	bool IsAbilityRunning() const { return m_IsAbilityRunning; }
	void UpdateNetworkState(NetworkState inState) { m_NetworkState = inState; }

	float RechargeTime() const { return m_RechargeTime; }
	float Duration() const { return m_Duration; }
	float Amount() const { return m_Amount; }
	virtual float GetPowerCost() const = 0;
	virtual float GetStaminaCost() const = 0;

	// Server only. Sends the use to all clients but the user's own, so that they show it.
	static void SendUsedEvents(::AbilityType inType, const HumanGameData& inUser, const BasicBrain* inTarget,
	                           float inDuration, float inForceMultiplier);
	static void SendUsedEvent(engine::Connection& inClient, ::AbilityType inType, const HumanGameData& inUser,
	                          const BasicBrain* inTarget, float inDuration, float inForceMultiplier);

	// --- Network entities that abilities deploy ---
	static engine::NetEntity* GetNetEntity(const engine::SceneObject* inTransform);
	// Creates a network entity if the network runs and the template is registered for one. Otherwise creates a local
	// object.
	static engine::SceneObject& InstantiateWithMultiplayer(const engine::Template& inTemplate,
	                                                       const AbilityToken& inToken);
	// Without a token, the entity isn't attached to the network yet.
	static engine::SceneObject& InstantiateWithMultiplayer(const engine::Template& inTemplate);
	static void DestroyWithMultiplayer(engine::SceneObject* inObject);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

	// --- Not called yet ---
	// The cooldown: runs until the ability can be used again.
	const TimeManipulation::TimedObject& AvailableIn() const { return *m_AvailableIn; }
	bool IsAbilityEnabled() const { return m_IsAbilityEnabled; }
	void SetIsAbilityEnabled(bool inIsEnabled);

protected:
	virtual void SetupAbilityValues(const AbilityCustomData& inData);
	virtual float GetRecastTime() const = 0;
	virtual BasicBrain* GetTarget() const = 0;
	// Whether it has a button.
	virtual bool IsActiveAbility() const = 0;
	virtual void TakeResources() = 0;
	virtual engine::Task StartAbilityTask(int inTaskID) = 0;
	// Replicated to the other clients.
	virtual float GetDuration() const = 0;
	virtual float GetForceMultiplier() const = 0;

	// Level of the character's ability item.
	int ItemLevel() const;

	int m_AbilityTaskID = 0;
	NetworkState m_NetworkState = NetworkState::Loading;

private:
	void OnSpecialAbilityPressed(const InputSystem::InputDefs::ButtonStateInfo& inState);
	bool MayUseOnServer() const;
	engine::Task HandleAbility();
	void Speak() const;
	void StartCooldown(double inStart);

	std::vector<ChatterType> m_AbilitySpeech;

	engine::Ref<::PlayerData> m_PlayerData;
	engine::Ref<::PlayerGameData> m_PlayerGameData;
	engine::Ref<AbilityManager> m_AbilityManager;
	std::unique_ptr<TimeManipulation::TimedObject> m_AvailableIn;
	::AbilityType m_AbilityType = ::AbilityType::Unknown;
	Settings::ActionControlType m_InputButton{};
	bool m_IsAbilityEnabled = true;
	bool m_IsAbilityRunning = false;
};
