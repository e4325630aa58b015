#pragma once

#include <string>

// A part of a brain's tree. Trees are built from XML by the names that BrainManagerSpecific registers.
class INode
{
public:
	virtual ~INode() = default;

	// Created and activated with the brain, or with the branch that it stands on; ticked in between.
	virtual void OnCreate() = 0;
	virtual void OnActivate() = 0;
	virtual void OnDeactivate() = 0;
	virtual void OnDestroy() = 0;
	virtual void OnTick(float inBrainDeltaTime) = 0;
};

// Tells how much the character wants to do what its behaviour does.
class IDesire : public INode
{
public:
	virtual void OnDesireWin() = 0;
	virtual void OnDesireLost() = 0;
	// Asked again and again while the desires are compared.
	virtual int GetDesireAmount() const = 0;
};

// Something that the character does.
class IBehavior : public INode
{
};

// A behaviour that minds only what it overrides.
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

// Works its desirability out once a tick.
class DesireBase : public DesireBaseAbstract
{
public:
	int GetDesireAmount() const override { return m_ActualDesirability; }
	void OnActivate() override { m_ActualDesirability = 0; }

protected:
	int m_ActualDesirability = 0;
};

// Wants to, or not.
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
