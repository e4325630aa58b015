#pragma once

#include "engine/core/Component.h"
#include "game/match/interaction/TargetKind.h"

#include <memory>
#include <vector>

namespace engine
{
class Connection;
}

class GameModeTutorial;
class HumanGameData;
class ITargetedObject;
class TargetObjectClient;
class TargetObjectManager;
struct BotHolder;
struct ClientHolder;

// Beside or below a thing that is used by standing before it. The server watches every human: who is near, faces the
// thing and may use it, does so; nobody asks for it. Without a network it watches the player at this machine.
class TargetInteraction final : public engine::Component
{
public:
	using TargetKind = ::TargetKind;
	using TargetState = ::TargetState;

	ITargetedObject* TargetObject() const { return m_TargetObject.Get(); }
	void SetTargetObject(engine::Ref<ITargetedObject> inObject);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleStarted() override;
	void HandleUpdate() override;

private:
	// A human who may come to use it: a player or a bot, or neither for the player at this machine.
	struct ClientWatchInfo
	{
		engine::Ref<ClientHolder> m_Holder;
		engine::Ref<BotHolder> m_BotHolder;
		engine::Ref<engine::SceneObject> m_HumanTransform;
		engine::Ref<HumanGameData> m_HumanGameData;
		float m_RequiredHoldTime = 5.0f;
		float m_Speed = 1.0f; // by what his character is good at
		TargetState m_TargetState = TargetState::Stopped;
		bool m_PreviousState = false; // he counts as a user
		engine::Vector3 m_LastPlace;
	};

	engine::Task WatchRosters();
	engine::Task WatchLocalPlayer();
	void AddClient(ClientHolder& inClient);
	void RemoveClient(ClientHolder& inClient);
	void AddAI(BotHolder& inBot);
	void RemoveAI(BotHolder& inBot);
	void Watch(ClientWatchInfo inInfo, const engine::SceneObject* inBody);
	template <class Condition>
	void Forget(Condition inCondition);

	// --- The frame's look at one of them ---
	void Check(ClientWatchInfo& outInfo);
	bool IsInRange(const ClientWatchInfo& inInfo) const;
	bool IsWallBetween(const engine::Vector3& inEyes, const engine::Vector3& inTarget) const;
	bool WantsIt(ClientWatchInfo& outInfo) const;
	void Start(ClientWatchInfo& outInfo);
	void Continue(ClientWatchInfo& outInfo);
	void Stop(ClientWatchInfo& outInfo);
	void Reset(ClientWatchInfo& outInfo);

	// To his client, or to the screen of this machine.
	template <class Value>
	void Report(const ClientWatchInfo& inInfo, Value inValue,
	            void (TargetObjectManager::*inSend)(const engine::Connection*, Value),
	            void (TargetObjectClient::*inShow)(Value)) const;
	void ReportState(ClientWatchInfo& outInfo, TargetState inState) const;
	void ReportKind(const ClientWatchInfo& inInfo, TargetKind inKind) const;
	void ReportProgress(const ClientWatchInfo& inInfo, float inProgress) const;

	// --- From the level ---
	float m_Distance = 1.0f;
	float m_PlayerOffsetY = 0.5f;
	float m_InteractionSector = 60.0f; // degrees, from edge to edge

	// --- While playing ---
	float m_HalfSector = 0.0f;       // radians
	float m_FarthestDistance = 0.0f; // also upwards
	engine::Ref<ITargetedObject> m_TargetObject;
	std::vector<std::shared_ptr<ClientWatchInfo>> m_WatchedList;
	int m_UsersCount = 0;
	float m_Time = 0.0f; // that all users have held on together
	engine::Ref<GameModeTutorial> m_GameModeTutorial;
};
