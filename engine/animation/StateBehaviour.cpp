/*
 * Keeps readers for state behaviours by name and uses the one that matches a source's name to fill
 * a plan.
 */
#include "engine/animation/StateBehaviour.h"

#include "engine/core/Fields.h"

#include <map>

namespace engine::details
{

namespace
{

using Readers = std::map<std::string, std::function<BehaviourPlan(const ValueSource&)>>;

Readers& TheReaders()
{
	// Created on first use, so registrations that run during static initialization in other source
	// files find it ready.
	static Readers readers;
	return readers;
}

} // namespace

void RegisterBehaviour(std::string inName, std::function<BehaviourPlan(const ValueSource&)> inRead)
{
	TheReaders().emplace(std::move(inName), std::move(inRead));
}

void ReadValue(const ValueSource& inSource, BehaviourPlan& outPlan)
{
	const auto found = TheReaders().find(inSource.Name());
	if (found == TheReaders().end())
	{
		inSource.Fail("unknown state behaviour");
	}
	outPlan = found->second(inSource);
}

} // namespace engine::details
