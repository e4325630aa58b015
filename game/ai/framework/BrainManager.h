#pragma once

#include "engine/core/Task.h"
#include "game/ai/framework/BrainTreeBuilder.h"
#include "game/defs/match/TeamAIDefs.h"

#include <functional>
#include <memory>
#include <vector>

class BasicBrain;

// Owns the behaviour trees of all brains and ticks one brain per frame (time slicing).
class BrainManager : public engine::Trackable
{
public:
	using BeforeTickAction = std::function<void()>;

	explicit BrainManager(const std::vector<BrainTreeBuilder::BrainPair>& inBrainDefs);
	~BrainManager() override;

	// Creates the behaviour tree of a new brain, which stays inactive. Throws if there is no definition for its type,
	// or an invalid one. inBeforeTickAction runs before each tick of the brain.
	void RegisterBrain(std::shared_ptr<BasicBrain> inBrain, BeforeTickAction inBeforeTickAction);
	void ActivateBrain(BasicBrain& inBrain);
	void DeactivateBrain(BasicBrain& inBrain);
	void DestroyBrain(BasicBrain& inBrain);
	void ReleaseAll();
	std::vector<BasicBrain*> GetBrainList() const;
	// Names the desires that the brain follows at present, for the log.
	std::string DecisionsOf(const BasicBrain& inBrain);

	// Called at the start and end of each round. Brains don't tick until the first start.
	void StartBrainTicking() { m_IsAiEnabled = true; }
	void StopBrainTicking() { m_IsAiEnabled = false; }

	// Ticks each active brain once, one per frame.
	engine::Task TickAllBrains(float inBrainDeltaTime);

protected:
	void RegisterCustomDesire(const std::string& inType, FactoryDefs::CreateDesireDelegate inCreateFunction)
	{
		m_BrainTreeBuilder.RegisterCustomDesire(inType, std::move(inCreateFunction));
	}
	void RegisterCustomBehavior(const std::string& inType, FactoryDefs::CreateBehaviorDelegate inCreateFunction)
	{
		m_BrainTreeBuilder.RegisterCustomBehavior(inType, std::move(inCreateFunction));
	}

private:
	struct BrainHolder
	{
		std::shared_ptr<BasicBrain> m_ClientBrain;
		std::unique_ptr<BrainTree::Behavior> m_Tree;
		BeforeTickAction m_BeforeTickAction;
		bool m_IsActive = false;
	};

	BrainHolder* Find(const BasicBrain& inBrain, std::string_view inPurpose);
	static void Tick(BrainHolder& ioHolder, float inBrainDeltaTime);

	BrainTreeBuilder m_BrainTreeBuilder;
	std::vector<std::unique_ptr<BrainHolder>> m_BrainList;
	bool m_IsBrainListDirty = false; // a brain was destroyed since the pass began
	bool m_IsAiEnabled = false;
};
