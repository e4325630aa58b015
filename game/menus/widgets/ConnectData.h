#pragma once

#include "engine/core/Component.h"

#include <functional>
#include <string>

// Shows what a text-valued message says, as the player's name, on the element beside it: a label, an input field, or a
// button, which can be pressed only while the text is "enabled".
class ConnectData final : public engine::Component
{
public:
	static constexpr const char* KEnabled = "enabled";
	static constexpr const char* KDisabled = "disabled"; // as is any other text

	void HandleCreated() override { RegisterTargets(); }
	void HandleStarted() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void RegisterTargets();
	void ConnectEventHandler(std::string inText);

	std::string Connection;                  // the message's name, in capitals or not; empty for none
	engine::Ref<engine::SceneObject> Target; // in place of the component's own object
	std::function<void(const std::string&)> EventDoConnect;
};
