#pragma once

class BasicBrain;

namespace engine
{
struct Ray;
}

namespace NearMisses
{

// Near misses: a bullet that passes close to enemies of the shooter puts them under fire.
void Alert(const BasicBrain& inShooter, const engine::Ray& inWay, float inLength);

} // namespace NearMisses
