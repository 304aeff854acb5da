import { bootstrapApp } from "./bootstrapApp";

void bootstrapApp();
