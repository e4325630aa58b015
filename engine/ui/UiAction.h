#pragma once

#include "engine/core/Component.h"

#include <string>
#include <vector>

namespace engine
{

class ValueSource;
template <class Record>
class RecordDescription;

// What a file binds to a click or another event: an operation of the components on an object. A list of them stands as
// <Clicked><Call Target="../.." Operation="OnBackButton"/></Clicked>.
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

// An operation that no component of the target lists is a fault of the file.
void ReadValue(const ValueSource& inSource, UiAction& outValue);

} // namespace engine
