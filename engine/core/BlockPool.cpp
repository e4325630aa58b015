#include "engine/core/BlockPool.h"

#include <array>
#include <new>

namespace engine
{

namespace
{

constexpr std::size_t GRAIN = 64;
constexpr std::size_t SIZES = 32; // larger blocks are not kept

struct FreeBlock
{
	FreeBlock* Next;
};

// By size in grains.
std::array<FreeBlock*, SIZES> g_FreeBlocks{};

} // namespace

void* BlockPool::Take(std::size_t inSize)
{
	const std::size_t grains = (inSize + GRAIN - 1) / GRAIN;
// The address sanitizer must see who uses a dead block.
#ifndef __SANITIZE_ADDRESS__
	if (grains < SIZES && g_FreeBlocks[grains] != nullptr)
	{
		FreeBlock* block = g_FreeBlocks[grains];
		g_FreeBlocks[grains] = block->Next;
		return block;
	}
#endif
	return ::operator new(grains* GRAIN);
}

void BlockPool::Return(void* inBlock, std::size_t inSize)
{
#ifndef __SANITIZE_ADDRESS__
	const std::size_t grains = (inSize + GRAIN - 1) / GRAIN;
	if (grains < SIZES)
	{
		g_FreeBlocks[grains] = new (inBlock) FreeBlock{g_FreeBlocks[grains]};
		return;
	}
#endif
	static_cast<void>(inSize);
	::operator delete(inBlock);
}

} // namespace engine
