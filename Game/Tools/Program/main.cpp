#include "Game/Tools/Program/Tools.h"

int main(int argc, char** argv) { return quenrel::RunTools({argv + 1, argv + argc}); }
