/*
 * Turns a missing object into an exception, first disabling the component passed in, if there is
 * one.
 */
#include "unused/core/scene/Checking.h"

#include "engine/core/Component.h"

#include <stdexcept>

void Checking::NullCheck(const void* inObject, const std::string& inDescription, engine::Component* inScript)
{
	if (inObject != nullptr)
	{
		return;
	}
	if (inScript != nullptr)
	{
		inScript->SetEnabled(false);
	}
	throw std::runtime_error(inDescription + " is null!");
}
