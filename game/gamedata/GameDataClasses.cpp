// Registers the game data classes group by group: hub, records, then rewards.
void RegisterHubClasses();
void RegisterRecordClasses();
void RegisterRewardClasses();

void RegisterGameDataClasses() {
    RegisterHubClasses();
    RegisterRecordClasses();
    RegisterRewardClasses();
}
