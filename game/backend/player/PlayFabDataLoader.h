#pragma once

#include "engine/core/Component.h"

// Loads what a server needs of the backend. Without a backend it never gets there.
class PlayFabDataLoader final : public engine::Component
{
public:
	static bool IsDataLoaded() { return s_IsDataLoaded; }

private:
	static inline bool s_IsDataLoaded = false;
};
