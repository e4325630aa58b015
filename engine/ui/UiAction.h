#pragma once

#include "engine/core/Component.h"

#include <string>
#include <vector>

namespace engine
{

class ValueSource;
template <class Record>
class RecordDescription;

// Action that a data file binds to a click or another event: an operation of the components on an object. A list of
// them looks like <Clicked><Call Target="../.." Operation="OnBackButton"/></Clicked>.
struct UiAction
{
	Ref<SceneObject> Target;
	std::string Operation;
	std::string Text;
	float Number = 0.0f;

	void Run() const;
	static void RunAll(const std::vector<UiAction>& inActions);

	static void Describe(RecordDescription<UiAction>& outRecord);
};

// Fails if no component of the target has the operation.
void ReadValue(const ValueSource& inSource, UiAction& outValue);

} // namespace engine
