#pragma once

#include "engine/core/Component.h"

// Tells when a character is about to be drawn.
class OnWillRenderRedirectorWrapper : public engine::Component
{
};
