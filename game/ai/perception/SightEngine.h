#pragma once

#include "engine/core/Component.h"

#include <vector>

class BasicBrain;

// Vision of the AI: alerts idle brains with a character of another side in view. Ignores walls, because it only starts
// the fight; targets are chosen later. A scene may have none.
class SightEngine final : public engine::Component
{
public:
	static void RegisterForSightEvents(BasicBrain& inBrain);
	static void Unregister(BasicBrain& inBrain);

	// Field of vision: sees farther ahead than to the sides, and hardly behind.
	static bool DoSightCheck(const engine::SceneObject& inObserver, const engine::SceneObject& inTarget);

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

private:
	struct FutureEvent
	{
		engine::Ref<BasicBrain> m_FireOnBrain;
		engine::Ref<BasicBrain> m_WhoBrain;
	};

	engine::Task HandleSightChecks(int inTaskID);
	std::vector<FutureEvent> LookAround() const;
	static bool CheckSight(const BasicBrain& inObserver, const BasicBrain& inTarget);

	static inline SightEngine* m_THIS = nullptr;

	std::vector<engine::Ref<BasicBrain>> m_RegisteredBrains;
	int m_TaskID = 0;
};
