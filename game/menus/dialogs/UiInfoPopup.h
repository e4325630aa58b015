#pragma once

#include "engine/core/Component.h"

#include <string>
#include <vector>

// Explains something when its button is pressed.
class UiInfoPopup final : public engine::Component
{
public:
	static constexpr const char* TemplateName = "Info Notification";

	void ShowInfoPopup();

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<std::string> InfoTextID; // keys; one paragraph each
};
