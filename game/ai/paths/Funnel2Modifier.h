#pragma once

#include "engine/navigation/FunnelModifier.h"

#include <vector>

class PathFollower;

// Keeps each agent in its own lane, so that agents with the same path don't walk in single file.
class Funnel2Modifier final : public engine::FunnelModifier
{
public:
	int Index() const { return m_Index; }
	void SetIndex(int inIndex) { m_Index = inIndex; }

	void ModifyPoints(engine::Vector3& ioLeft, engine::Vector3& ioRight, int inIndex, int inLeftCount,
	                  int inRightCount) override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	float m_RelativeOffset = 0.0f;
	engine::Ref<PathFollower> m_Agent;
	int m_Index = 0;
};

// Assigns lanes to the agents, the slowest first.
class FunnelManager final : public engine::Component
{
public:
	static void RegisterFunnelModifier(Funnel2Modifier& inModifier, PathFollower& inAgent);
	static void UnregisterFunnelModifier(Funnel2Modifier& inModifier);

	void HandleCreated() override { m_THIS = this; }
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override { m_THIS = nullptr; }

private:
	struct FunnelHolder
	{
		engine::Ref<Funnel2Modifier> m_Funnel2Modifier;
		engine::Ref<PathFollower> m_Agent;
	};

	engine::Task HandleIndexUpdate(int inTaskID);
	void UpdateIndices();

	static inline FunnelManager* m_THIS = nullptr;

	std::vector<FunnelHolder> m_FunnelList;
	int m_TaskID = 0;
};
