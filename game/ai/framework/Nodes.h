#pragma once

#include <string>

// Node of a behaviour tree. Trees are built from XML, with the names that BrainManagerSpecific registers.
class INode
{
public:
	virtual ~INode() = default;

	// OnCreate and OnDestroy follow the brain, OnActivate and OnDeactivate the node's branch of the tree. OnTick comes
	// in between.
	virtual void OnCreate() = 0;
	virtual void OnActivate() = 0;
	virtual void OnDeactivate() = 0;
	virtual void OnDestroy() = 0;
	virtual void OnTick(float inBrainDeltaTime) = 0;
};

// States how much the character wants to run the behaviour below it (utility).
class IDesire : public INode
{
public:
	virtual void OnDesireWin() = 0;
	virtual void OnDesireLost() = 0;
	// Called several times per tick while desires are compared.
	virtual int GetDesireAmount() const = 0;
};

// An action of the character.
class IBehavior : public INode
{
};

// Base with empty callbacks.
class BehaviorNode : public IBehavior
{
public:
	void OnCreate() override {}
	void OnActivate() override {}
	void OnDeactivate() override {}
	void OnDestroy() override {}
	void OnTick(float) override {}
};

class DesireBaseAbstract : public IDesire
{
public:
	void OnDesireWin() override {}
	void OnDesireLost() override {}
	void OnCreate() override {}
	void OnActivate() override {}
	void OnDeactivate() override {}
	void OnDestroy() override {}
};

// Computes its value once per tick.
class DesireBase : public DesireBaseAbstract
{
public:
	int GetDesireAmount() const override { return m_ActualDesirability; }
	void OnActivate() override { m_ActualDesirability = 0; }

protected:
	int m_ActualDesirability = 0;
};

// Wants to run (1) or not (0).
class Desire01 : public DesireBase
{
public:
	void OnTick(float) override { m_ActualDesirability = WantToRun() ? 1 : 0; }
	virtual bool WantToRun() = 0;
};

class DesireTrue final : public Desire01
{
public:
	bool WantToRun() override { return true; }
};

class DesireConstant final : public DesireBaseAbstract
{
public:
	DesireConstant(int inDesireValue, std::string inDescription)
	    : m_DesireValue(inDesireValue), m_Description(std::move(inDescription))
	{
	}

	int GetDesireAmount() const override { return m_DesireValue; }
	void OnTick(float) override {}

private:
	int m_DesireValue;
	std::string m_Description; // for readers of the tree
};
