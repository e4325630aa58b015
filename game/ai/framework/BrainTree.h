#pragma once

#include "game/ai/framework/Nodes.h"

#include <memory>
#include <string>
#include <vector>

// Behaviour tree of a brain. Desires state how much their behaviour is wanted (utility AI), and composite nodes choose
// among them. These classes wrap the game's own nodes, and guarantee that each gets its callbacks in the right order.
namespace BrainTree
{

enum class DesireState
{
	Disabled,
	Enabled,
	Running // its behaviour is active
};

class Behavior
{
public:
	virtual ~Behavior() = default;

	virtual void OnCreate() {}
	virtual void OnActivate() { m_IsEnabled = true; }
	virtual void OnDeactivate() { m_IsEnabled = false; }
	virtual void OnDestroy() {}
	virtual void OnTick(float) {}
	// Appends the running desires below this behaviour, for the log: " (Battle (Arms (Reload), Legs (GoBack)))".
	virtual void AppendDecisions(std::string&) const {}

protected:
	bool m_IsEnabled = false;
};

// Leaf of the tree: a behaviour of the game.
class BehaviorLeaf final : public Behavior
{
public:
	explicit BehaviorLeaf(std::unique_ptr<IBehavior> inBehavior) : m_ClientBehavior(std::move(inBehavior)) {}

	void OnCreate() override { m_ClientBehavior->OnCreate(); }
	void OnActivate() override;
	void OnDeactivate() override;
	void OnDestroy() override { m_ClientBehavior->OnDestroy(); }
	void OnTick(float inBrainDeltaTime) override;

private:
	std::unique_ptr<IBehavior> m_ClientBehavior;
};

// A desire of the game, with the one behaviour that it controls.
class Desire final
{
public:
	Desire(std::string inName, std::unique_ptr<IDesire> inDesire, std::unique_ptr<Behavior> inBehavior)
	    : m_Name(std::move(inName)), m_ClientDesire(std::move(inDesire)), m_Behavior(std::move(inBehavior))
	{
	}

	DesireState State() const { return m_State; }
	int GetDesireAmount() const { return m_ClientDesire->GetDesireAmount(); }

	void OnCreate();
	void OnActivate();
	void OnDeactivate();
	void OnDestroy();
	void OnDesireWin();
	void OnDesireLost();
	void OnTick(float inBrainDeltaTime);
	void OnTickBehavior(float inBrainDeltaTime);
	void AppendDecisions(std::string& ioText) const;

private:
	std::string m_Name;
	std::unique_ptr<IDesire> m_ClientDesire;
	std::unique_ptr<Behavior> m_Behavior;
	DesireState m_State = DesireState::Disabled;
};

using Desires = std::vector<std::unique_ptr<Desire>>;

// Base of the composite nodes, which choose among desires.
class BehaviorWithDesires : public Behavior
{
public:
	explicit BehaviorWithDesires(Desires inDesires) : m_Desires(std::move(inDesires)) {}

	void OnCreate() override;
	void OnActivate() override;
	void OnDeactivate() override;
	void OnDestroy() override;
	void AppendDecisions(std::string& ioText) const override;

protected:
	void TickDesires(float inBrainDeltaTime);
	void DoLateTick(float inBrainDeltaTime);

	Desires m_Desires;
};

// Runs only the strongest desire above 0. Equal ones alternate from tick to tick, so give siblings different values.
class BehaviorSelector final : public BehaviorWithDesires
{
public:
	using BehaviorWithDesires::BehaviorWithDesires;

	void OnActivate() override;
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	void SortDesires(int inLow, int inHigh);
	void DisableActiveDesire();

	Desire* m_ActiveDesire = nullptr;
};

// Runs all desires above 0.
class BehaviorParallel final : public BehaviorWithDesires
{
public:
	using BehaviorWithDesires::BehaviorWithDesires;

	void OnTick(float inBrainDeltaTime) override;
};

} // namespace BrainTree
