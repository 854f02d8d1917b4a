# Notes beside the program when it was built: texts that it has cached before are out of date.
string(TIMESTAMP now "%d/%m/%Y %H:%M" UTC)
file(WRITE buildTime.txt "${now}")
