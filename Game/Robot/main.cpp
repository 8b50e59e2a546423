#include "Game/Robot/RobotProgram.h"

int main(int argc, char** argv) { return quenrel::RunRobot(argc, argv); }
