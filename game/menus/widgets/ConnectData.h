#pragma once

#include "engine/core/Component.h"

#include <functional>
#include <string>

// Data binding: displays the text of a message, for example the player's name, on a label or an input field. A button
// is enabled only while the text is "enabled".
class ConnectData final : public engine::Component
{
public:
	static constexpr const char* KEnabled = "enabled";
	static constexpr const char* KDisabled = "disabled"; // any other text disables, too

	void HandleCreated() override { RegisterTargets(); }
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void RegisterTargets();
	void ConnectEventHandler(std::string inText);

	std::string Connection;                  // name of the message, case-insensitive; may be empty
	engine::Ref<engine::SceneObject> Target; // the component's own object if not set
	std::function<void(const std::string&)> EventDoConnect;
};
