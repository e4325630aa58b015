#pragma once

#include "engine/core/Task.h"
#include "game/ai/framework/BrainTreeBuilder.h"
#include "game/defs/match/TeamAIDefs.h"

#include <functional>
#include <memory>
#include <vector>

class BasicBrain;

// Has the trees of all brains and lets them think, one a frame, so that a frame never pays for more than one.
class BrainManager : public engine::Trackable
{
public:
	using BeforeTickAction = std::function<void()>;

	explicit BrainManager(const std::vector<BrainTreeBuilder::BrainPair>& inBrainDefs);
	~BrainManager() override;

	// Makes the tree of a new brain, which stays inactive. Throws when there is no definition for its kind, or a faulty
	// one. The action runs before each of the brain's ticks.
	void RegisterBrain(std::shared_ptr<BasicBrain> inBrain, BeforeTickAction inBeforeTickAction);
	void ActivateBrain(BasicBrain& inBrain);
	void DeactivateBrain(BasicBrain& inBrain);
	void DestroyBrain(BasicBrain& inBrain);
	void ReleaseAll();
	std::vector<BasicBrain*> GetBrainList() const;

	// Rounds switch the thinking on and off. It begins switched off.
	void StartBrainTicking() { m_IsAiEnabled = true; }
	void StopBrainTicking() { m_IsAiEnabled = false; }

	// Once through all active brains.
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
	bool m_IsBrainListDirty = false; // one was destroyed since the pass began
	bool m_IsAiEnabled = false;
};
