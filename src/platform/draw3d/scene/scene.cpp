// probe 15795
