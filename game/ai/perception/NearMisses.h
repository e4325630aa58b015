#pragma once

class BasicBrain;

namespace engine
{
struct Ray;
}

namespace NearMisses
{

// Whoever hears an enemy's shot pass close by knows that he is under fire.
void Alert(const BasicBrain& inShooter, const engine::Ray& inWay, float inLength);

} // namespace NearMisses
